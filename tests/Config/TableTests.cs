/*
 * Tests the config tables and trigger records without the game's own data. Store packs rows with
 * TableWriter into an in-memory bundle, and the replaced ZqBaseDataSerializer.Load hook unpacks
 * them when a table is first read. The tables are static, so the constructor empties them, and
 * Reset empties those a test has loaded. The round-trip tests find their types by attribute, fill
 * them at random with Fill and compare them deeply with AssertSame.
 */
using System.Collections;
using System.Reflection;
using Oxnyl.Client;
using Oxnyl.ContentBuilder;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Config;

public sealed class TableTests : IDisposable
{
    /// <summary>
    /// Keyed by the name the hook is asked for, such as Config_Vip_SerializerSet.
    /// </summary>
    readonly Dictionary<string, byte[]> _bundle = [];
    readonly List<ZqBaseDataSerializer> _loaded = [];
    /// <summary>
    /// Taken before the constructor's body sets its own hook, so that Dispose can put the old one
    /// back.
    /// </summary>
    readonly Action<string>? _load = ZqBaseDataSerializer.Load;

    public TableTests()
    {
        // A test before may have played with the game's own rows.
        foreach (Type table in Tables)
            table.BaseType!.GetMethod("CleanData")!.Invoke(null, null);
        ZqBaseDataSerializer.Load = name =>
        {
            // Without stored bytes the table simply finds no rows, which is how GetData can answer
            // null before anything is stored.
            if (!_bundle.TryGetValue(name, out byte[]? bytes))
                return;
            var asset = new ZqBaseDataSerializer();
            asset.Read(bytes);
            asset.Deserializer();
            // Remembered so that Reset can empty the table this asset has filled.
            _loaded.Add(asset);
        };
    }

    public void Dispose()
    {
        Reset();
        ZqBaseDataSerializer.Load = _load;
    }

    public static TheoryData<Type> Tables => Marked<TableAttribute>();

    public static TheoryData<Type> TriggerRecords => Marked<ZqTriggerAttribute>();

    /// <summary>
    /// The theories below take their cases from reflection, so a type that lost its attribute would
    /// drop out unnoticed. These lower bounds catch that, while new types may be added freely.
    /// </summary>
    [Fact]
    public void No_table_or_kind_of_trigger_record_has_gone() => Assert.True(Tables.Count >= 79 && TriggerRecords.Count >= 43);

    [Theory]
    [MemberData(nameof(Tables))]
    public void Every_column_comes_back_as_it_was_stored(Type table)
    {
        // The seed comes from the type's name, so a failure comes back with the same values on the
        // next run.
        var random = new Random(table.Name.Length);
        object[] rows = [.. Enumerable.Range(1, 3).Select(_ => Fill(table, random))];
        _bundle.Add($"{table.Name}_SerializerSet", TableWriter.Write(table, rows));
        // Datas yields key and value pairs of a type unknown here, so they are boxed and their
        // Value is read by reflection below. The rows must come back in the order they were
        // stored.
        var read = ((IEnumerable)table.BaseType!.GetProperty("Datas")!.GetValue(null)!).Cast<object>().ToArray();
        Assert.Equal(3, read.Length);
        for (int i = 0; i < 3; i++)
            AssertSame(rows[i], read[i].GetType().GetProperty("Value")!.GetValue(read[i])!);
    }

    [Theory]
    [MemberData(nameof(TriggerRecords))]
    public void So_does_every_field_of_a_trigger(Type kind)
    {
        object record = Fill(kind, new Random(kind.Name.Length));
        var asset = new ZqTriggerDataSerializer();
        asset.Read(TableWriter.Write(kind, [record]));
        AssertSame(record, Assert.Single(asset.OnGetDataBases()));
        // The record must also be found by its own DataIndex, as the same object and not as a
        // copy.
        Assert.Same(asset.OnGetDataBases()[0], asset.OnGetTriggerData(((ZqTriggerDataBase)record).DataIndex));
    }

    [Fact]
    public void Every_column_that_is_called_like_an_asset_is_looked_up_by_the_build()
    {
        // The list must match exactly: a new string column ending in Path or Icon fails here until
        // it carries PathOf.
        var unmarked = typeof(NetBaseDataReader).Assembly.GetTypes().SelectMany(Columns.Of).Where(column =>
            column.FieldType == typeof(string) && (column.Name.EndsWith("Path") || column.Name.EndsWith("Icon"))
            && !column.IsDefined(typeof(PathOfAttribute)));
        // It names an object within the lobby's view.
        Assert.Equal([nameof(Config_Function.EnterPath)], unmarked.Select(column => column.Name));
    }

    [Fact]
    public void A_table_loads_when_it_is_first_read_and_again_after_a_reset()
    {
        // This read finds nothing, and must not keep the next one from loading what is stored by
        // then.
        Assert.Null(Config_FishGun.GetData(1));
        // UID 1 comes twice: the later row wins and the key is listed once.
        Store(new Config_FishGun { UID = 1, GunName = "old" }, new Config_FishGun { UID = 2 }, new Config_FishGun { UID = 1, GunName = "new" });
        var row = Config_FishGun.GetData(1)!;
        Assert.Equal("new", row.GunName);
        Assert.Equal([1, 2], Config_FishGun.Datas.Keys);
        Assert.False(Config_FishGun.HasData(0));
        // Columns that the stored row left unset read back as empty, not as null.
        Assert.Equal("", Config_FishGun.GetData(2)!.GunName);
        Assert.Empty(Config_FishGun.GetData(2)!.NeedProp.Prop);

        // Emptying the table makes the next read load again. The row taken before stays as it was,
        // as the last assertion shows.
        Reset();
        Store(new Config_FishGun { UID = 1, GunName = "newest" });
        Assert.Equal("newest", Config_FishGun.GetData(1)!.GunName);
        Assert.Equal("new", row.GunName);
    }

    [Fact]
    public void Monsters_roles_win_over_the_other_roles()
    {
        Store(new Config_Roles { UID = 1, HPInit = 1 }, new Config_Roles { UID = 2, HPInit = 2 });
        // A second set for the same table, under a name of its own. It replaces role 2, so HPInit
        // goes from 2 to 20, while role 1 keeps its value from the general set.
        _bundle.Add("Config_Roles_Monster_SerializerSet", TableWriter.Write(typeof(Config_Roles), [new Config_Roles { UID = 2, HPInit = 20 }]));
        Assert.Equal((1, 20), (Config_Roles.GetData(1)!.HPInit, Config_Roles.GetData(2)!.HPInit));
    }

    [Fact]
    public void A_copy_has_columns_of_its_own_but_shares_what_they_hold()
    {
        Store(new Config_UnitsBasis { UID = 1, Multiple = 5 });
        var copy = Config_UnitsBasis.ClonedData(1)!;
        copy.Multiple = 6;
        // Multiple is a plain value and changes in the copy alone, but BattlePrefab is one object
        // held by both, so this change shows in the table's row as well.
        copy.BattlePrefab.Path = "changed";
        var row = Config_UnitsBasis.GetData(1)!;
        Assert.Equal((5, "changed"), (row.Multiple, row.BattlePrefab.Path));
        Assert.Null(Config_UnitsBasis.ClonedData(2));
    }

    [Fact]
    public void Scripts_walk_tables_and_know_columns_by_both_their_names()
    {
        Store(new Config_Vip { UID = 1, VipLv = 3 }, new Config_Vip { UID = 2, VipLv = 4 });
        using var world = new World();
        using var scripts = new ScriptHost();
        scripts.Classes.Add(typeof(Config_Vip));
        // VipLv and VipLvData reach the same column, so the two rows give "33 44 " and the 9
        // written through one name is read through the other. The last script line does the same
        // within a nested record, where it has only to run without an error.
        scripts.Run("""
            local rows = CS.Config_Vip.Datas
            rows:Begin()
            levels = ''
            while rows:Next() do levels = levels .. rows.Value.VipLv .. rows.Value.VipLvData .. ' ' end
            local row = CS.Config_Vip.GetData(2)
            row.VipLvData = 9
            row.RewardsData.UnitData = row.RewardsData.Unit
            """, "test");
        Assert.Equal("33 44 ", scripts.Get<string>("levels"));
        Assert.Equal(9, Config_Vip.GetData(2)!.VipLv);
    }

    [Fact]
    public void Texts_answer_in_the_language_that_is_set()
    {
        var texts = new ZqDictTable();
        texts.AddData(new Config_Dict { Key = "", Chs = "skipped" });
        texts.AddData(new Config_Dict { Key = "Title", Chs = "标题", Eng = "Title!" });
        // A key without a text answers with itself.
        Assert.Equal(("标题", "missing"), (texts.Get("Title"), texts.Get("missing")));
        texts.SetLanguage("eng");
        Assert.Equal("Title!", texts.Get("Title"));
        // Language names are told apart by case: "eng" chose Eng, but "ENG" falls back to Chs.
        texts.SetLanguage("ENG");
        Assert.Equal("标题", texts.Get("Title"));
        var error = Assert.ThrowsAny<Exception>(() => texts.AddData(new Config_Dict { Key = "Title" }));
        Assert.Equal("Config Dict have same key[Title]", error.Message);
    }

    [Theory]
    [InlineData(7, 1, 101)]
    [InlineData(7, 2, 102)]
    [InlineData(7, 5, 102)]
    [InlineData(7, 3, null)]
    [InlineData(8, 1, null)]
    public void A_level_that_a_group_does_not_list_has_the_role_of_the_last_row(int group, int level, int? role)
    {
        Store(new Config_Roles { UID = 101 }, new Config_Roles { UID = 102 });
        var monsters = new ZqMonsterDataTable();
        // Level 2 is added last on purpose. Level 5 is not listed, so it takes 102 from that last
        // row, not 999 from the highest level. Level 3 is listed, but role 999 does not exist, so
        // it gives null without falling back; group 8 has no rows at all.
        foreach (var (rowLevel, id) in new[] { (1, 101), (3, 999), (2, 102) })
            monsters.AddData(new Config_MonsterAttrGroup { AttrGroupId = 7, Level = rowLevel, AttrId = id });
        Assert.Equal(role, monsters.Get(group, level)?.UID);
    }

    static TheoryData<Type> Marked<TMark>()
        where TMark : Attribute => [.. typeof(NetBaseDataReader).Assembly.GetTypes().Where(type => type.IsDefined(typeof(TMark)))];

    /// <summary>
    /// Assigns through the indexer, so storing a second time replaces the bytes where Add would
    /// throw. A table already loaded does not see them until it is emptied.
    /// </summary>
    void Store<T>(params T[] rows)
        where T : ConfigRow<T> => _bundle[$"{typeof(T).Name}_SerializerSet"] = TableWriter.Write(typeof(T), rows);

    void Reset()
    {
        _loaded.ForEach(asset => asset.OnCleanData());
        // Dispose calls Reset again, and the cleared list keeps it from cleaning the same assets
        // twice.
        _loaded.Clear();
    }

    /// <summary>
    /// Builds a random value by walking the type: arrays get zero to three elements, records have
    /// their columns filled in turn, and anything else is a single value.
    /// </summary>
    static object Fill(Type type, Random random)
    {
        if (type.IsArray)
        {
            var array = Array.CreateInstance(type.GetElementType()!, random.Next(4));
            for (int i = 0; i < array.Length; i++)
                array.SetValue(Fill(type.GetElementType()!, random), i);
            return array;
        }
        if (!Columns.IsRecord(type))
        {
            // An enum gets a number from 0 to 199 whether or not it has a name, so unnamed values
            // must survive as well. The cast to object makes each branch box its own type; a
            // shared numeric type would turn an int into a float.
            return type.IsEnum ? Enum.ToObject(type, random.Next(200)) : type == typeof(int) ? random.Next() : type == typeof(float) ? random.NextSingle() :
                type == typeof(bool) ? random.Next(2) == 1 : (object)$"text {random.Next()}";
        }
        object record = Activator.CreateInstance(type)!;
        foreach (var column in Columns.Of(type))
            column.SetValue(record, Fill(column.FieldType, random));
        return record;
    }

    /// <summary>
    /// Compares by content, walking arrays and records as Fill does, down to single values that
    /// Equal can compare.
    /// </summary>
    static void AssertSame(object expected, object actual)
    {
        if (expected is Array array)
        {
            // Checked first, as the loop runs over the expected elements and would miss surplus
            // ones.
            Assert.Equal(array.Length, ((Array)actual).Length);
            for (int i = 0; i < array.Length; i++)
                AssertSame(array.GetValue(i)!, ((Array)actual).GetValue(i)!);
        }
        else if (Columns.IsRecord(expected.GetType()))
        {
            foreach (FieldInfo column in Columns.Of(expected.GetType()))
                AssertSame(column.GetValue(expected)!, column.GetValue(actual)!);
        }
        else
        {
            Assert.Equal(expected, actual);
        }
    }
}
