/*
 * Checks the packed rows in the explorer_serializer bundle, which lies beside the test assembly.
 * The constructor points the static ZqBaseDataSerializer.Load at that bundle, so a table that is
 * read for the first time fetches its rows from there. Dispose empties the tables loaded this way
 * and puts the former hook back, since both are static and outlive a test.
 */
using System.Reflection;
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Config;

/// <summary>The rows that the game is played with, as the build has packed them.</summary>
public sealed class SampleRowsTests : IDisposable
{
    readonly BundleStore _store = new();
    /// <summary>
    /// Field initialisers run before the constructor's body, so this holds the hook as it was
    /// before the test replaced it.
    /// </summary>
    readonly Action<string>? _load = ZqBaseDataSerializer.Load;
    readonly List<ZqBaseDataSerializer> _loaded = [];

    public SampleRowsTests()
    {
        var bundle = _store.Open(Path.Combine(AppContext.BaseDirectory, "Data", "Res", "explorer_serializer"))!;
        ZqBaseDataSerializer.Load = name =>
        {
            // A set that the bundle lacks is passed over without an error; its table then has no
            // rows from it.
            if (bundle.Load<ZqBaseDataSerializer>(name) is not { } asset)
                return;
            asset.Deserializer();
            _loaded.Add(asset);
        };
    }

    public void Dispose()
    {
        _loaded.ForEach(asset => asset.OnCleanData());
        ZqBaseDataSerializer.Load = _load;
        _store.CloseAll();
    }

    [Fact]
    public void Every_table_loads_when_it_is_first_read()
    {
        var tables = typeof(NetBaseDataReader).Assembly.GetTypes().Where(type => type.IsDefined(typeof(TableAttribute))).ToList();
        Assert.NotEmpty(tables);
        Assert.All(tables, table =>
        {
            // Datas and HasData are static members of the generic base, and reflection does not
            // find inherited statics through the derived type unless asked to, hence BaseType.
            var rows = (System.Collections.ICollection)table.BaseType!.GetProperty("Datas")!.GetValue(null)!;
            Assert.NotEmpty(rows);
            Assert.Equal(false, table.BaseType.GetMethod("HasData")!.Invoke(null, [-1]));
        });
    }

    [Fact]
    public void A_set_of_rows_knows_its_own_name_and_its_table()
    {
        // Rows left by an earlier reader would keep Datas from calling the hook, and _loaded would
        // stay empty.
        Config_Roles.CleanData();
        Assert.NotEmpty(Config_Roles.Datas);
        // Two sets fill one table: they differ in DataPath but share Config_Roles as
        // SerializerPath, and the general set comes first.
        Assert.Equal([("Config_Roles", "Config_Roles"), ("Config_Monster", "Config_Roles")], _loaded.Select(set => (set.DataPath(), set.SerializerPath())));
    }

    [Fact]
    public void The_game_finds_the_rows_that_it_asks_for()
    {
        AssertHas(Config_UI.HasData,
            1031, 2031, 3031, 4031, 10031, 21031, 36031, 39031, 40031, 41031, 42031, 43031, 52031, 64031, 86031, 93031, 101031, 104031, 137031);
        AssertHas(Config_Constant.HasData, 31034, 46034, 155034, 159034, 162034, 236034, 239034);
        AssertHas(Config_Effect.HasData,
            6008016, 7040016, 7041016, 7051016, 7052016, 8001016, 8002016, 8003016, 8004016, 8005016, 9006016, 9007016, 9008016, 9009016, 9010016, 9011016);
        AssertHas(Config_Sound.HasData, 7002017, 8002017, 8003017, 8004017, 8006017);
        AssertHas(Config_CopyType.HasData, 5001028);
        AssertHas(Config_NpcTalk.HasData, 1069, 2069, 3069);
        AssertHas(Config_Expression.HasData, 6001014);
        Assert.True(Config_ObtainEnvelope.Datas.Count == 3, "The battle display fills three envelopes");
    }

    [Fact]
    public void Every_fish_has_attributes_and_pays_in_gold()
    {
        var monsters = new ZqMonsterDataTable();
        // The lookup by group and level has to be filled before the fish are checked against it.
        foreach (var group in Config_MonsterAttrGroup.Datas)
            monsters.AddData(group.Value);
        Assert.All(Config_MonsterBasis.Datas, fish =>
        {
            Assert.NotNull(monsters.Get(fish.Value.AttrGroupId, fish.Value.MonsterLv));
            // Those that fight back pay by their drops.
            if (fish.Value.AllSkillID is not [_, ..])
                Assert.Equal(ZqMaterialSubType.GambleGold, Config_Props.GetData(fish.Value.DropGold)?.ItemSmall);
            Assert.InRange(fish.Value.DeadTime, 1, 10000);
        });
    }

    static void AssertHas(Func<int, bool> table, params int[] ids) => Assert.All(ids, id => Assert.True(table(id)));
}
