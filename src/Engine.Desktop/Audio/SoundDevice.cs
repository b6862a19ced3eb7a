using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>Plays the game's sound. Without a sound device the game is silent.</summary>
public static unsafe class SoundDevice
{
    private static readonly TimeSpan closeTimeout = TimeSpan.FromSeconds(1);
    private static Mixer? mixer;
    private static AudioStream stream;

    public static bool Open()
    {
        Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady())
        {
            Log.Warning("No sound device was found, so the game has no sound.");
            return false;
        }
        mixer = new Mixer();
        stream = Raylib.LoadAudioStream(AudioClip.Rate, 32, 2);
        Raylib.SetAudioStreamCallback(stream, &Fill);
        Raylib.PlayAudioStream(stream);
        return true;
    }

    public static void Close()
    {
        if (mixer is null)
            return;
        // If the system's sound server has stopped, closing the device takes forever. Without a timeout, the game would never quit.
        Task.Run(static () =>
        {
            Raylib.StopAudioStream(stream);
            Raylib.UnloadAudioStream(stream);
            Raylib.CloseAudioDevice();
        }).Wait(closeTimeout);
        mixer.Dispose();
        mixer = null;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(void* buffer, uint frames)
    {
        var target = new Span<float>(buffer, (int)frames * 2);
        try
        {
            mixer?.Fill(target);
        }
        catch (Exception e)
        {
            // Exceptions must not reach the sound device's own thread.
            target.Clear();
            Log.Exception(e);
        }
    }
}
