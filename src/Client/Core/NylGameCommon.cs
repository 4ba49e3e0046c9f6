using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Small things that many parts of the game use.</summary>
public static class NylGameCommon
{
    static readonly string[] _fonts = ["GeneralFont", "CriticalFont", "CriticalFont_1", "MonsterFont", "GreenFont", "BattleFont", "GetExpFont"];

    /// <summary>Degrees up to which a change of direction is not sent to the server.</summary>
    public static int MoveSyncValue { get; set; } = 3;

    [ForOthers]
    public static SceneObject? PlayerSelect { get; set; }

    public static Dictionary<string, FontAsset> FontDictionary { get; } = [];

    public static float GetConstantConfValue(ZqConstantType id) => Config_Constant.GetData((int)id)?.Value ?? 0;

    public static void LoadFont() =>
        NylSingle.GetSingle<NylExplorerMgr>()!.LoadAll<FontAsset>("UI/Font", LoadFontAsset, unload: false, isOverride: true);

    public static void LoadFontAsset()
    {
        foreach (string name in _fonts)
        {
            if (NylSingle.GetSingle<NylExplorerMgr>()!.GetAsset<FontAsset>("UI/Font/" + name) is { } font)
                FontDictionary[name] = font;
        }
        NylSingle.GetSingle<NylDamagePool>()!.OnInit();
        NylSingle.GetSingle<NylNamePool>()!.OnInit();
    }

    /// <summary>Hands over a text for a won amount, ready to be shown above the scene.</summary>
    public static void CreateDamageNumber(Action<NylUIDamageNumber>? callback) => NylSingle.GetSingle<NylDamagePool>()!.Load(number =>
    {
        if (number == null)
            return;
        NylUITools.AddChildNoInstantiate(NylUiMgr.Instance.GetViewRoot(ZqUILayer.Follow), number.NodeObject);
        callback?.Invoke(number);
    });

    /// <summary>A colour from its bytes: red, green, blue, alpha.</summary>
    public static Color HexColor(uint value) => new((value >> 24) / 255f, (value >> 16 & 255) / 255f, (value >> 8 & 255) / 255f, (value & 255) / 255f);

    [ForOthers]
    public static Color GetColorByQuality(ZqQualityType quality) => HexColor(quality switch
    {
        ZqQualityType.Green => 0x7cff00ff,
        ZqQualityType.Blue => 0x00c6ffff,
        ZqQualityType.Purple => 0xca6dffff,
        ZqQualityType.Orange => 0xffc15fff,
        ZqQualityType.Red => 0xff3b3bff,
        _ => 0xffffffff,
    });

    [ForOthers]
    public static Vector3 BezierCurve(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t)
    {
        float rest = 1 - t;
        return (rest * rest * rest * p0) + (3 * rest * rest * t * p1) + (3 * rest * t * t * p2) + (t * t * t * p3);
    }
}
