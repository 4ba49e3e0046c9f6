/*
 * Pins down the text format of config tables and the messages for mistakes in it. TableText parses
 * lines into rows of a given type and adds what it cannot read to a list of errors; Read demands
 * that this list is empty. TableChecks.Run then looks across rows and tables, for doubled UIDs and
 * for references to rows that do not exist.
 */
using Oxnyl.Client;
using Oxnyl.ContentBuilder;
using Xunit;

namespace Oxnyl.Tests.Config;

public class TableTextTests
{
    [Fact]
    public void Rows_read_as_they_are_written()
    {
        // The two names that share a heading fill both columns from one cell. A backslash keeps a
        // bar within its cell, and \n becomes a line break.
        var rows = Read<Config_MonsterBasis>(
            "# Fish",
            "Camp = Enemy",
            "UID | MonsterName, MonsterDesc | IsShadow | Depth | AllSkillID | Skills",
            "1 | Big \\| small\\nfish | yes | -0.5 | 4, 5 | {SkillId: 4, BoilMax: 9}, {SkillId: 5}",
            "",
            "UID | MonsterName",
            "2 |");
        Assert.Equal(("Big | small\nfish", "Big | small\nfish", true, -0.5f, ZqCamp.Enemy),
            (rows[0].MonsterName, rows[0].MonsterDesc, rows[0].IsShadow, rows[0].Depth, rows[0].Camp));
        Assert.Equal([4, 5], rows[0].AllSkillID);
        // Skills holds one list, so its records stand in the cell without naming SkillBoil. The
        // BoilMax left out of the second is 0.
        Assert.Equal([(4, 9), (5, 0)], rows[0].Skills.SkillBoil.Select(skill => (skill.SkillId, skill.BoilMax)));
        // Camp = Enemy ends with its block, so the row under the second heading has the default
        // again.
        Assert.Equal(ZqCamp.Friend, rows[1].Camp);
    }

    [Fact]
    public void Records_lie_within_each_other()
    {
        // The outermost record needs no braces, and quotes keep the comma of "a, b" within one
        // element.
        var row = Read<Config_Expression>("UID | Expression | Shake",
            "1 | Effect: {PathId: [1, 2], Slot: [\"a, b\", c]}, Sound: [{PathId: 3, Delay: 0.5}] | {X: 1}")[0];
        Assert.Equal([1, 2], row.Expression.Effect.PathId);
        Assert.Equal(["a, b", "c"], row.Expression.Effect.Slot);
        Assert.Equal(0.5f, row.Expression.Sound.SoundSeting[0].Delay);
        Assert.Equal(1, row.Shake.X);
    }

    [Theory]
    [InlineData("UID | Colour", "1 | red", "(1): error: Config_FishGun has no column 'Colour'")]
    [InlineData("UID | Speed", "1 | fast", "(2): error: Speed: 'fast' is no whole number")]
    [InlineData("UID | GunType", "1 | Cannon", "(2): error: GunType: NylGunType has no 'Cannon'")]
    [InlineData("UID | NeedProp", "1 | {PropId: 1, Prop: 2}", "(2): error: NeedProp: there is no 'Prop' here, but PropId, PropCount")]
    [InlineData("UID | NeedProp", "1 | {PropId: 1", "(2): error: NeedProp: '}' is missing at the end")]
    [InlineData("UID | Speed", "1 | 2 | 3", "(2): error: 3 cells, but only 2 columns")]
    [InlineData("UID", "1\n1", "(3): error: UID: 1 is taken by line 2; 2 is free")]
    [InlineData("UID", "1031\n2031\n1031", "(4): error: UID: 1031 is taken by line 2; 3031 is free")]
    [InlineData("UID | GunPrefab", "1 | 9", "(2): error: GunPrefab: Config_Effect has no row 9")]
    [InlineData("UID | NeedProp", "1 | {PropId: 9}", "(2): error: NeedProp.Prop.PropId: Config_Props has no row 9")]
    public void A_mistake_is_told_with_its_line(string heading, string rows, string error)
    {
        var errors = new List<string>();
        var text = new TableText("FishGun.txt", [heading, .. rows.Split('\n')], typeof(Config_FishGun), errors);
        // Only FishGun is handed over, so any reference into another table finds no row.
        TableChecks.Run([text]);
        Assert.Equal("FishGun.txt" + error, errors[0]);
    }

    static T[] Read<T>(params string[] lines)
    {
        var errors = new List<string>();
        var text = new TableText("test", lines, typeof(T), errors);
        // Checked before the rows are used, so that a parse error is shown instead of a failure
        // further on.
        Assert.Empty(errors);
        return [.. text.Rows.Select(entry => (T)(object)entry.Row)];
    }
}
