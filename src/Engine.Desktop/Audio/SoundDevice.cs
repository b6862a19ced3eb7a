using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>
/// Plays the game's sound. Without a sound device the game is silent until one is connected. The device is opened and closed on a separate thread, because
/// that can take forever if the system's sound server doesn't answer.
/// </summary>
public static unsafe partial class SoundDevice
{
    /// <summary>Number of the signal SIGWINCH on Linux.</summary>
    private const int WakeSignal = 28;

    /// <summary>How long the game waits for the sound device when it starts and when it quits.</summary>
    private static readonly TimeSpan timeout = TimeSpan.FromSeconds(1);

    /// <summary>How long a device can go without asking for sound before it is considered lost. Also the time between attempts to open a device.</summary>
    private static readonly TimeSpan interval = TimeSpan.FromSeconds(3);

    private static readonly TimeSpan wakeInterval = TimeSpan.FromSeconds(0.1);
    private static readonly ManualResetEventSlim closing = new();
    private static Thread? thread;
    private static volatile Mixer? mixer;

    /// <summary>How often the device has asked for sound.</summary>
    private static volatile int fills;

    /// <summary>On Linux, the system's number for the thread on which the device asks for sound.</summary>
    private static volatile int fillingThread;

    public static void Open()
    {
        var tried = new ManualResetEventSlim();
        thread = new(() => KeepOpen(tried)) { Name = "Sound device", IsBackground = true };
        thread.Start();
        tried.Wait(timeout);
    }

    public static void Close()
    {
        closing.Set();
        thread?.Join(timeout);
        SetMixer(null);
    }

    /// <param name="tried">Set after the first attempt to open a device.</param>
    private static void KeepOpen(ManualResetEventSlim tried)
    {
        bool wasOpen = false;
        do
        {
            Raylib.InitAudioDevice();
            if (Raylib.IsAudioDeviceReady())
            {
                wasOpen = true;
                tried.Set();
                PlayUntilLost();
            }
            else if (!tried.IsSet)
                Log.Warning("No sound device was found, so the game has no sound.");
            tried.Set();
        }
        // Sound servers on Linux provide a device even if no speakers are connected. Without a sound server, searching again is pointless.
        while ((wasOpen || !OperatingSystem.IsLinux()) && !closing.Wait(interval));
    }

    private static void PlayUntilLost()
    {
        var stream = Raylib.LoadAudioStream(AudioClip.Rate, 32, 2);
        Raylib.SetAudioStreamCallback(stream, &Fill);
        Raylib.PlayAudioStream(stream);
        MainThread.Post(static () => SetMixer(new()));
        int before;
        do
            before = fills;
        while (!closing.Wait(interval) && fills != before);
        MainThread.Post(static () => SetMixer(null));
        Raylib.StopAudioStream(stream);
        Raylib.UnloadAudioStream(stream);
        if (!OperatingSystem.IsLinux())
        {
            Raylib.CloseAudioDevice();
            return;
        }
        // The sound library waits for a message from the sound server, which never comes if the server has stopped. A signal with a handler ends the wait.
        using var handler = PosixSignalRegistration.Create((PosixSignal)WakeSignal, static _ => { });
        using var timer = new Timer(static _ => SendSignal(Environment.ProcessId, fillingThread, WakeSignal), null, wakeInterval, wakeInterval);
        Raylib.CloseAudioDevice();
    }

    private static void SetMixer(Mixer? next)
    {
        mixer?.Dispose();
        mixer = next;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(void* buffer, uint frames)
    {
        var target = new Span<float>(buffer, (int)frames * 2);
        try
        {
            fills++;
            if (OperatingSystem.IsLinux())
                fillingThread = GetThread();
            if (mixer is { } current)
                current.Fill(target);
            else
                target.Clear();
        }
        catch (Exception e)
        {
            // Exceptions must not reach the sound device's own thread.
            target.Clear();
            Log.Exception(e);
        }
    }

    [LibraryImport("libc.so.6", EntryPoint = "gettid")]
    private static partial int GetThread();

    [LibraryImport("libc.so.6", EntryPoint = "tgkill")]
    private static partial int SendSignal(int process, int thread, int signal);
}
