using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The settings of materials that scenes name, as numbers.</summary>
public static class ZqShaderProperty
{
    public static readonly int CamLightColor = Animator.ToHash("_ZqCamLightColor");
    public static readonly int CamLightIntensity = Animator.ToHash("_ZqCamLightIntensity");
    public static readonly int XRayColor = Animator.ToHash("_ZqXRayColor");
    public static readonly int SnowTex = Animator.ToHash("_ZqSnowTex");
    public static readonly int SnowTex_ST = Animator.ToHash("_ZqSnowTex_ST");
    public static readonly int SnowColor = Animator.ToHash("_ZqSnowColor");
    public static readonly int SnowHeight = Animator.ToHash("_ZqSnowHeight");
    public static readonly int SnowSmooth = Animator.ToHash("_ZqSnowSmooth");
    public static readonly int SnowIntensity = Animator.ToHash("_ZqSnowIntensity");
    public static readonly int SnowHeight_Stereo = Animator.ToHash("_ZqSnowHeight_Stereo");
    public static readonly int SnowSmooth_Stereo = Animator.ToHash("_ZqSnowSmooth_Stereo");
    public static readonly int SceneObjStereo = Animator.ToHash("__SceneObjStereo");
    public static readonly int RainTex = Animator.ToHash("_ZqRainTex");
    public static readonly int RainTimeScale = Animator.ToHash("_ZqRainTimeScale");
    public static readonly int RainIntensity = Animator.ToHash("_ZqRainIntensity");
    public static readonly int LightmapTintColor = Animator.ToHash("_ZqLightmapTintColor");
    public static readonly int GlobalGlossOffset = Animator.ToHash("_ZqGlobalGlossOffset");
    public static readonly int GlobalSpecularOffset = Animator.ToHash("_ZqGlobalSpecularOffset");
}
