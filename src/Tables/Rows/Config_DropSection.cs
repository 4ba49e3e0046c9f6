/*
 * Lists the drop groups of a place, and apart from them the items to show as a preview.
 */
namespace Oxnyl.Client;

/// <summary>All that can drop at one place.</summary>
[Table(8)]
public sealed class Config_DropSection : ConfigRow<Config_DropSection>
{
    public int ID;
    public string SectionName;
    public ClassDropGroupList DropGroupList;
    /// <summary>
    /// Nothing here derives these from the groups, so a change to DropGroupList leaves the preview
    /// as it was.
    /// </summary>
    [IdOf<Config_Props>] public int[] PreviewProps;

    public sealed class ClassDropGroupList
    {
        public ClassDropGroup[] DropGroup;

        public sealed class ClassDropGroup
        {
            public int GroupId;
            public string GroupName;
        }
    }
}
