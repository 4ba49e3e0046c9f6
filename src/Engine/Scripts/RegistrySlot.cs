namespace Oxnyl.Engine;

/// <summary>Where the border keeps its own tables and functions in the registry of the machine.</summary>
static class RegistrySlot
{
    public const int EnumValues = 1001;
    public const int Shapes = 1002;
    public const int References = 1003;
    public const int FunctionNumbers = 1004;
    public const int Objects = 1005;
    public const int JsonArray = 1006;
    public const int JsonObject = 1007;

    /// <summary>From here on: functions that the script side of the border gives.</summary>
    public const int MakeShape = 1101;
    public const int ReadPath = 1102;
    public const int CallMember = 1103;
    public const int Read = 1104;
    public const int AddLibrary = 1105;
}
