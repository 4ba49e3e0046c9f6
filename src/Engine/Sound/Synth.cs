/*
 * Turns a text recipe into a mono 16-bit WAV file. Render hands the lines one after another to a
 * Player, which carries the state between them: rate, beat, loop, current voice and the samples
 * mixed so far. A play line is mixed into the samples at once with what is set by then, so rate
 * and tempo belong before loop, and loop before the first play. Level and echo are used only at
 * the end, when Finish adds the echo, scales the loudest sample and writes the file.
 */
using System.Globalization;
using System.Text;

namespace Oxnyl.Engine;

/// <summary>
/// Plays a recipe (".synth") into a WAV file: voices with a wave and an envelope, and the notes that they play.
/// <code>
/// tempo 72
/// loop 48                                   beats; what rings on at the end sounds at the beginning
/// voice bell attack 0.01 fall 1.2 volume 0.4
/// play 0 c5:2 e5+g5:2 -:4 880>440:0.5       from beat 0: notes, chords, rests and glides in Hertz, each with its beats
/// </code>
/// </summary>
public static class Synth
{
    public static byte[] Render(byte[] recipe)
    {
        var player = new Player();
        foreach (var line in RecipeLine.Read(Encoding.UTF8.GetString(recipe)))
        {
            player.Read(line);
            line.End();
        }
        return player.Finish();
    }

    sealed class Player
    {
        readonly List<float> _samples = [];
        /// <summary>
        /// The voice of the last voice line; it serves the play lines after it until another
        /// replaces it.
        /// </summary>
        Voice? _voice;
        int _rate = 22050;
        /// <summary>
        /// Seconds that a beat lasts; tempo 72 makes it 60 / 72 = 0.833.
        /// </summary>
        float _beat = 1;
        float _level = 0.7f;
        float _echoTime, _echo;
        /// <summary>
        /// Length in samples, 0 for a sound that does not loop. At tempo 72 and rate 22050, "loop
        /// 48" gives 40 seconds, or 882000.
        /// </summary>
        int _loop;

        public void Read(RecipeLine line)
        {
            switch (line.Keyword)
            {
                case "rate":
                    _rate = Math.Clamp((int)line.Number(), 8000, 48000);
                    break;
                case "tempo":
                    _beat = 60 / Positive(line);
                    break;
                case "loop":
                    _loop = (int)MathF.Round(Positive(line) * _beat * _rate);
                    break;
                case "level":
                    _level = line.Number();
                    break;
                // The echo feeds on itself, so its strength stays below 1; otherwise it would
                // never die away.
                case "echo":
                    (_echoTime, _echo) = (Positive(line), Math.Clamp(line.Number(), 0, 0.9f));
                    break;
                case "voice":
                    _voice = Voice.Read(line);
                    break;
                case "play":
                    Play(line, _voice ?? throw line.Error("a voice comes first"));
                    break;
                default:
                    throw line.Error($"\"{line.Keyword}\" is not known in a sound");
            }
        }

        public byte[] Finish()
        {
            // Rests add no samples, so a recipe of nothing else ends here too.
            if (_samples.Count == 0)
                throw new ContentException("the sound is empty");
            // A loop line that comes after notes can find a buffer shorter than itself; silence
            // fills it up.
            if (_loop > 0 && _samples.Count < _loop)
                _samples.AddRange(new float[_loop - _samples.Count]);
            AddEcho();
            // Measured after the echo, which changes the loudness. The loudest sample lands on the
            // level: a peak of 2 at level 0.7 gives the factor 0.35. Pure silence keeps factor 0
            // instead of dividing by zero.
            float peak = _samples.Max(MathF.Abs);
            float factor = peak > 0 ? _level / peak : 0;
            using var file = new MemoryStream();
            using var writer = new BinaryWriter(file);
            int size = _samples.Count * 2;
            // The header takes 44 bytes, and its first size leaves out the 8 bytes up to and
            // including itself, hence 36 + size. Then come the format: 16 bytes long, PCM, one
            // channel, the rate, bytes per second, bytes per frame and bits per sample.
            writer.Write("RIFF"u8);
            writer.Write(36 + size);
            writer.Write("WAVEfmt "u8);
            writer.Write(16);
            writer.Write((short)1);
            writer.Write((short)1);
            writer.Write(_rate);
            writer.Write(_rate * 2);
            writer.Write((short)2);
            writer.Write((short)16);
            writer.Write("data"u8);
            writer.Write(size);
            foreach (float sample in _samples)
                writer.Write((short)MathF.Round(sample * factor * short.MaxValue));
            return file.ToArray();
        }

        static float Positive(RecipeLine line)
        {
            float value = line.Number();
            return value > 0 ? value : throw line.Error("the number must be greater than 0");
        }

        void Play(RecipeLine line, Voice voice)
        {
            float at = line.Number();
            // The row of notes is repeated with its starts "every" beats apart: from beat 0, times
            // 4 and every 2 start it at beats 0, 2, 4 and 6.
            int again = (int)line.Number("times", 1);
            float every = line.Number("every", 0);
            var notes = new List<(string Pitch, float Beats)>();
            while (line.HasMore)
            {
                string[] parts = line.Word().Split(':');
                // Stays 1 for a note without a colon, as the parsing is then skipped.
                float beats = 1;
                if (parts.Length > 2 || (parts.Length == 2 && !float.TryParse(parts[1], NumberStyles.Float, CultureInfo.InvariantCulture, out beats)))
                    throw line.Error($"\"{string.Join(':', parts)}\" is not a note like c4:2");
                notes.Add((parts[0], beats));
            }
            for (int time = 0; time < again; time++)
            {
                float beat = at + time * every;
                foreach (var (pitch, beats) in notes)
                {
                    // The tones of a chord all start on the same beat. A rest has none, but still
                    // moves the beat on below.
                    foreach (string tone in pitch == "-" ? [] : pitch.Split('+'))
                    {
                        // Without ">" both ends are the same word, so the tone glides from its
                        // pitch to itself.
                        string[] way = tone.Split('>');
                        Add(voice, beat * _beat, beats * _beat, Pitch(way[0], line), Pitch(way[^1], line));
                    }
                    beat += beats;
                }
            }
        }

        /// <summary>Hertz of "a4", "c#5", "eb3" or of a plain number.</summary>
        static float Pitch(string word, RecipeLine line)
        {
            if (float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out float hertz) && hertz > 0)
                return hertz;
            // The place in the string is the number of semitones above c, with spaces for the
            // black keys: d is 2, f is 5, a is 9. A space would be found as well, so the next test
            // refuses it.
            int step = word.Length is 2 or 3 ? "c d ef g a b".IndexOf(word[0]) : -1;
            if (step < 0 || word[0] == ' ' || !char.IsAsciiDigit(word[^1]) || (word.Length == 3 && word[1] is not ('#' or 'b')))
                throw line.Error($"\"{word}\" is not a note like c4 or f#5");
            if (word.Length == 3)
                step += word[1] == '#' ? 1 : -1;
            // Counted in semitones from a4 at 440 Hertz. For "c#5" the step is 1, so 1 - 9 + 12 =
            // 4 semitones up, about 554 Hertz; "eb3" is 18 down, about 156.
            return 440 * MathF.Pow(2, (step - 9 + (word[^1] - '4') * 12) / 12f);
        }

        /// <summary>
        /// Mixes one tone into the samples; times are in seconds, pitches in Hertz. The release
        /// comes after the held length, so a tone may ring into the next. Without a loop the buffer
        /// grows to hold its end; with one the buffer has the loop's length from the first tone on.
        /// </summary>
        void Add(Voice voice, float start, float length, float from, float to)
        {
            int first = (int)(start * _rate), held = (int)(length * _rate), count = held + (int)(voice.Release * _rate);
            if (_loop == 0 && _samples.Count < first + count)
                _samples.AddRange(new float[first + count - _samples.Count]);
            else if (_loop > 0 && _samples.Count == 0)
                _samples.AddRange(new float[_loop]);
            // Seeded with the start, so that the same recipe gives the same noise each time.
            var noise = new Random(first);
            double phase = 0, second = 0;
            // Share of the way that the filter moves towards each new sample: about 0.25 for 1000
            // Hertz at rate 22050. With 1 the sample passes unchanged.
            float low = 0, lower = 0, cut = voice.Filter > 0 ? 1 - MathF.Exp(-MathF.Tau * voice.Filter / _rate) : 1;
            for (int i = 0; i < count; i++)
            {
                // Runs from 0 to 1 while the note is held and stays at 1 through the release. The
                // inner Max keeps a note shorter than a sample from dividing by zero.
                float time = i / (float)_rate, way = Math.Min(1, i / (float)Math.Max(1, held));
                // The glide goes by equal ratios, as the ear hears pitch: halfway from 880 to 440
                // is 622, not 660. Vibrato is a share of the pitch, swinging five times a second.
                float hertz = from * MathF.Pow(to / from, way) * (1 + voice.Vibrato * MathF.Sin(time * MathF.Tau * 5));
                // The phase is summed up step by step, since hertz times time would jump whenever
                // the pitch changes.
                phase += hertz / _rate;
                // A second tone a hair beside the first makes the sound wide and warm.
                second += hertz * 1.004 / _rate;
                float sample = voice.Wave == Wave.Noise ? noise.NextSingle() * 2 - 1 : (voice.At(phase, time) + voice.At(second, time)) / 2;
                // The same filter twice in a row, which muffles more steeply than once.
                low += (sample - low) * cut;
                lower += (low - lower) * cut;
                int at = first + i;
                // In a loop, what goes beyond the end wraps round and is added to the beginning.
                _samples[_loop > 0 ? at % _loop : at] += lower * voice.Envelope(time, length) * voice.Volume;
            }
        }

        void AddEcho()
        {
            if (_echo == 0)
                return;
            // Without a loop four delays of silence are added for the echo to ring out in: 0.25
            // seconds at rate 22050 is 5512 samples, and the tail 22048.
            int delay = (int)(_echoTime * _rate), tail = _loop > 0 ? 0 : delay * 4;
            _samples.AddRange(new float[tail]);
            // A loop goes round twice, so that its beginning already holds the echo of its end.
            int count = _samples.Count;
            float[] dry = [.. _samples];
            float[] wet = new float[count];
            float soft = 0;
            for (int i = 0; i < (_loop > 0 ? count * 2 : count); i++)
            {
                int before = i - delay;
                // Read from the wet samples, so each echo is echoed again, and the smoothing below
                // makes each return duller.
                float echo = before < 0 ? 0 : wet[before % count];
                soft += (echo - soft) * 0.45f;
                wet[i % count] = dry[i % count] + soft * _echo;
            }
            for (int i = 0; i < count; i++)
                _samples[i] = wet[i];
        }
    }

    enum Wave
    {
        Sine,
        Triangle,
        Square,
        Saw,
        Noise,

        /// <summary>Partials that are no whole multiples and die away fast.</summary>
        Bell,

        /// <summary>A struck wooden bar.</summary>
        Wood,
    }

    sealed record Voice(Wave Wave)
    {
        public float Attack { get; init; }

        /// <summary>Seconds in which the tone falls to a third; 0 holds it.</summary>
        public float Fall { get; init; }

        public float Release { get; init; }

        public float Volume { get; init; }

        /// <summary>Hertz above which it is muffled; 0 leaves it open.</summary>
        public float Filter { get; init; }

        public float Vibrato { get; init; }

        public static Voice Read(RecipeLine line)
        {
            string word = line.Word();
            // Enum.TryParse takes numbers as well, so without the digit test "2" would pass for a
            // square wave.
            if (!Enum.TryParse(word, ignoreCase: true, out Wave wave) || char.IsAsciiDigit(word[0]))
                throw line.Error($"\"{word}\" is not a wave: there are {string.Join(", ", Enum.GetNames<Wave>()).ToLowerInvariant()}");
            return new Voice(wave)
            {
                Attack = line.Number("attack", 0.005f),
                Fall = line.Number("fall", 0),
                Release = line.Number("release", 0.05f),
                Volume = line.Number("volume", 0.5f),
                Filter = line.Number("filter", 0),
                Vibrato = line.Number("vibrato", 0),
            };
        }

        /// <summary>
        /// Rises evenly through the attack while the fall already works, and after the held length
        /// fades by a square: with a release of 0.05, a quarter is left after 0.025 seconds. The
        /// smallest divisor lets a release of 0 end at once.
        /// </summary>
        public float Envelope(float time, float length)
        {
            float level = Attack > 0 ? Math.Min(1, time / Attack) : 1;
            if (Fall > 0)
                level *= MathF.Exp(-time / Fall);
            return time <= length ? level : level * MathF.Pow(Math.Max(0, 1 - (time - length) / Math.Max(1e-4f, Release)), 2);
        }

        /// <summary>
        /// The phase counts whole turns of the wave; time, in seconds since the note began, only
        /// lets the upper partials of bell and wood die away. Noise never comes here, as Add makes
        /// it itself.
        /// </summary>
        public float At(double phase, float time)
        {
            float turn = (float)(phase - Math.Floor(phase));
            return Wave switch
            {
                Wave.Triangle => 4 * MathF.Abs(turn - 0.5f) - 1,
                Wave.Square => MathF.Tanh(6 * MathF.Sin(turn * MathF.Tau)),
                Wave.Saw => 2 * turn - 1,
                Wave.Bell => Partial(1) + 0.35f * Partial(2.76) * MathF.Exp(-time * 5) + 0.16f * Partial(5.4) * MathF.Exp(-time * 11),
                Wave.Wood => Partial(1) + 0.28f * Partial(4) * MathF.Exp(-time * 16) + 0.08f * Partial(9.2) * MathF.Exp(-time * 40),
                _ => MathF.Sin(turn * MathF.Tau),
            };

            // Takes the whole phase and not the turn: with a factor like 2.76 the wave would jump
            // at the start of every turn.
            float Partial(double factor) => (float)Math.Sin(phase * factor * Math.Tau);
        }
    }
}
