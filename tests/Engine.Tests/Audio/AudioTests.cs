namespace Engine.Tests.Audio;

public class AudioTests
{
    private readonly SceneObject speaker;

    public AudioTests()
    {
        GameLoop.Reset();
        speaker = SceneObject.Create("Speaker");
    }

    [Fact]
    public void New_one_shot_plays_while_earlier_sounds_are_paused()
    {
        var (music, general, pauseMusic) = (speaker.Add<AudioSource>(), speaker.Add<AudioSource>(), speaker.Add<AudioSource>());
        music.Clip = Clip("music", 1);
        music.Loop = true;
        pauseMusic.Clip = Clip("pause", 9);
        music.Play();
        pauseMusic.Play();
        general.PlayOnce(Clip("hit", 5));
        AudioSource.PauseAll(speaker, true, except: pauseMusic);
        general.PlayOnce(Clip("paused", 1), 0.5f);
        Time.Scale = 0;
        GameLoop.Step(0.5);
        Assert.Equal((false, true, true), (music.IsPlaying, general.IsPlaying, pauseMusic.IsPlaying));
        Assert.Equal(("paused", 0.5f, 1f), Engine.Audio.Played[^1]);
        GameLoop.Step(1);
        Assert.False(general.IsPlaying);
        AudioSource.PauseAll(speaker, false, except: pauseMusic);
        GameLoop.Step(3);
        Assert.Equal((true, true), (music.IsPlaying, general.IsPlaying));
    }

    [Fact]
    public void Mixer_plays_sounds_and_fades_out_stopped_ones()
    {
        var source = speaker.Add<AudioSource>();
        source.Clip = new("tone", 1, () => [.. Enumerable.Repeat(0.5f, AudioClip.Rate)]);
        using var mixer = new Mixer();
        source.Volume = 0.2f;
        source.Play();
        var frames = new float[512];
        Assert.True(SpinWait.SpinUntil(() => { mixer.Fill(frames); return frames[0] != 0; }, 5000));
        Assert.Equal(0.25f, frames[100], 3);
        source.Stop();
        mixer.Fill(frames);
        Assert.True(frames[0] > frames[200] && frames[200] > frames[510]);
        mixer.Fill(frames);
        Assert.Equal(0, frames[0]);
    }

    [Fact]
    public void Music_continues_when_a_sound_device_is_connected()
    {
        var music = speaker.Add<AudioSource>();
        music.Clip = new("tone", 1, () => [.. Enumerable.Repeat(0.5f, AudioClip.Rate)]);
        music.Play();
        using var mixer = new Mixer();
        var frames = new float[512];
        Assert.True(SpinWait.SpinUntil(() => { mixer.Fill(frames); return frames[0] != 0; }, 5000));
    }

    [Fact]
    public void Other_sounds_are_quieter_while_a_warning_begins()
    {
        var (music, general) = (speaker.Add<AudioSource>(), speaker.Add<AudioSource>());
        music.Clip = new("tone", 9, () => [.. Enumerable.Repeat(0.5f, 9 * AudioClip.Rate)]);
        using var mixer = new Mixer();
        music.Volume = 0.2f;
        music.Play();
        var frames = new float[AudioClip.Rate / 50 * 2];
        Assert.True(SpinWait.SpinUntil(() => SampleAfter(0.02) != 0, 5000));
        general.PlayOnce(new("warning", 1, () => new float[AudioClip.Rate]) { Clears = 6 });
        Assert.True(SpinWait.SpinUntil(() => SampleAfter(0.02) < 0.24f, 5000));
        Assert.Equal(0.125f, SampleAfter(0.1), 0.002f);
        Assert.Equal(0.25f, SampleAfter(1.1), 0.002f);

        float SampleAfter(double seconds)
        {
            for (double remaining = seconds; remaining > 0.001; remaining -= 0.02)
                mixer.Fill(frames);
            return frames[^1];
        }
    }

    [Fact]
    public void All_sounds_are_audible_and_songs_loop_without_clicks()
    {
        Log.Clear();
        Parallel.ForEach(Sounds.Keys, key =>
        {
            var clip = Sounds.Get(key);
            Assert.NotNull(clip);
            // Only one song is tested because they take long to generate.
            if (clip.IsStereo && key != "PauseTheme")
                return;
            float[] samples = [.. clip.Take(clip.Takes - 1).ToArray().Select(sample => sample / 32767f)];
            Assert.InRange(samples.Max(Math.Abs), 0.02f, 1f);
            if (clip.IsStereo)
                Assert.InRange(Math.Abs(samples[0] - samples[^2]), 0, 0.1f);
            else
                Assert.InRange(Math.Abs(samples[^1]), 0, 0.02f);
        });
        Assert.Empty(Log.Entries);
    }

    [Fact]
    public void All_sounds_that_the_game_uses_exist()
    {
        var table = Newtonsoft.Json.Linq.JObject.Parse(ContentFiles.ReadText("data/audio/Audio.json")!);
        var used = table.SelectTokens("$..shootSounds[*]").Concat(table.SelectTokens("$..soundClip")).Select(t => (string)t!).ToHashSet();
        Assert.NotEmpty(used);
        Assert.Empty(used.Except(Sounds.Keys));
    }

    [Fact]
    public void All_takes_of_a_sound_have_the_loudness_set_in_its_recipe()
    {
        const string recipe =
            """{ "seconds": 0.3, "loud": -6, "takes": 3, "vary": 2, "layers": [ { "pitch": "0:WHAT", "level": "0:1" }, { "wave": "Noise", "loud": -3 } ] }""";
        foreach (string pitch in (string[])["90", "1000", "5000"])
        {
            var clip = Sounds.Read("test", recipe.Replace("WHAT", pitch), "test")!;
            for (int take = 0; take < clip.Takes; take++)
            {
                float[] samples = [.. clip.Take(take).ToArray().Select(sample => sample / 32767f)];
                Assert.Equal(-19, Loudness.Loudest(samples, samples), 0.5f);
            }
        }
    }

    [Fact]
    public void Music_is_cached_until_its_recipe_changes_or_its_file_is_damaged()
    {
        string folder = Directory.CreateTempSubdirectory().FullName;
        int generated = 0;
        try
        {
            MusicCache.Folder = folder;
            Assert.Equal([1, 1], Get("one"));
            Assert.Equal([1, 1], Get("one"));
            Assert.Equal([2, 2], Get("two"));
            File.WriteAllText(Assert.Single(Directory.GetFiles(folder)), "x");
            Assert.Equal([3, 3], Get("two"));
            Assert.Equal([3, 3], Get("two"));
        }
        finally
        {
            MusicCache.Folder = null;
            Directory.Delete(folder, true);
        }

        short[] Get(string recipe) => MusicCache.Get("song", recipe, 2, () => [[(short)++generated], [(short)generated]]).ReadAll();
    }

    [Theory]
    [InlineData(true, 1)]
    [InlineData(true, 1.3)]
    [InlineData(false, 1)]
    public void Music_sounds_the_same_from_disk_and_from_memory(bool loops, float pitch)
    {
        const int frames = AudioClip.Rate * 5 / 2;
        var random = new Random(1);
        short[] samples = [.. Enumerable.Range(0, frames * 2).Select(_ => (short)random.Next(-9000, 9000))];
        string folder = Directory.CreateTempSubdirectory().FullName;
        try
        {
            var inMemory = Play(MusicCache.Get("song", "", samples.Length, () => [samples]));
            MusicCache.Folder = folder;
            var fromDisk = Play(MusicCache.Get("song", "", samples.Length, () => samples.Chunk(1000)));
            Assert.Equal(inMemory, fromDisk);
            Assert.Equal(loops, inMemory[^1] != 0);
        }
        finally
        {
            MusicCache.Folder = null;
            Directory.Delete(folder, true);
        }

        List<float> Play(Recording recording)
        {
            GameLoop.Reset();
            using var mixer = new Mixer();
            var source = SceneObject.Create("Band").Add<AudioSource>();
            source.Clip = new("song", frames / (double)AudioClip.Rate, 1, _ => recording, isStereo: true);
            source.Loop = loops;
            source.Pitch = pitch;
            source.Play();
            var heard = new List<float>();
            float[] piece = new float[2048];
            // Skips silent pieces: the mixer is silent while the song is still loading, and this test plays it much faster than real time.
            Assert.True(SpinWait.SpinUntil(() =>
            {
                mixer.Fill(piece);
                if (piece.Any(sample => sample != 0))
                    heard.AddRange(piece);
                return heard.Count >= frames * (loops ? 4 : 2);
            }, 20000));
            return heard;
        }
    }

    private static AudioClip Clip(string name, double length) => new(name, length, () => []);
}
