/*
 * Joins the parts of a cue in one row: effects and sounds, a shake, a warning preview and a
 * vibration. Each part has delays of its own, so they can start at different moments.
 */
namespace Oxnyl.Client;

/// <summary>Cues: effects, sounds, a shake of the camera. Times are in seconds, the ids end in 014.</summary>
[Table(40)]
public sealed class Config_Expression : ConfigRow<Config_Expression>
{
    public int ID;
    public string Remarks;
    public ClassExpression Expression;
    public ClassShake Shake;
    public ClassWarnPreViwe WarnPreViwe;
    public ClassVibrate Vibrate;

    public sealed class ClassExpression
    {
        public ClassEffect Effect;
        public ClassSound Sound;

        /// <summary>
        /// Effects are stored as parallel arrays: index 1 of PathId, Delay, Slot and Isfollow
        /// belongs to the second effect. Adding or removing one means changing all four alike.
        /// </summary>
        public sealed class ClassEffect
        {
            [IdOf<Config_Effect>] public int[] PathId;
            public float[] Delay;
            public string[] Slot;
            public bool[] Isfollow;
        }

        public sealed class ClassSound
        {
            /// <summary>
            /// Unlike the effects, each sound is one object that keeps its id and delay together.
            /// </summary>
            public ClassSoundSeting[] SoundSeting;

            public sealed class ClassSoundSeting
            {
                [IdOf<Config_Sound>] public int PathId;
                public float Delay;
            }
        }
    }

    public sealed class ClassShake
    {
        public float X, Y, Z, SheekTime, Delay;
    }

    public sealed class ClassWarnPreViwe
    {
        /// <summary>
        /// Has no IdOf, unlike the ids of effects and sounds above.
        /// </summary>
        public int PathId;
        public float Delay;
        public string Slot;
        public float X, Y, Z;
    }

    public sealed class ClassVibrate
    {
        public float Interval, VibrateTime, Delay;
    }
}
