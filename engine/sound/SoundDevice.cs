using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Tidewick.Engine;

/// <summary>Lets a world be heard through the computer's speakers.</summary>
public sealed unsafe class SoundDevice : IDisposable
{
    private const int Channels = 2, FrameSize = Channels * sizeof(float);

    private readonly SoundWorld world;
    private readonly float[] samples = new float[SoundWorld.BlockLength * Channels];
    private readonly GCHandle self;
    private SDL_AudioStream* stream;
    private bool hasFailed;

    private SoundDevice(SoundWorld world)
    {
        this.world = world;
        self = GCHandle.Alloc(this);
    }

    /// <summary>Opens the speakers; where there are none, a silent driver that keeps the same time. Never fails.</summary>
    /// <param name="world">The present one when left out.</param>
    public static SoundDevice Open(SoundWorld? world = null)
    {
        var device = new SoundDevice(world ?? World.Current.Sound);
        // Short gulps: what the player strikes must sound at once.
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "512"u8);
        if (device.Start()) return device;

        Log.Warning($"There is no sound: {SDL_GetError()}");
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy"u8);
        if (!device.Start()) Log.Error($"Not even the silent sound driver starts: {SDL_GetError()}");
        return device;
    }

    /// <summary>Holds everything that sounds where it is.</summary>
    public bool IsPaused
    {
        set
        {
            if (stream is null) return;

            if (value) SDL_PauseAudioStreamDevice(stream);
            else SDL_ResumeAudioStreamDevice(stream);
        }
    }

    public void Dispose()
    {
        if (!self.IsAllocated) return;

        if (stream is not null)
        {
            SDL_DestroyAudioStream(stream); // waits for the callback to end
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
            world.Latency = 0;
        }
        self.Free();
    }

    private bool Start()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) return false;

        var wanted = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = Channels, freq = SoundWorld.Rate };
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &wanted, &Fill, GCHandle.ToIntPtr(self));
        if (stream is null)
        {
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
            return false;
        }
        SDL_AudioSpec real;
        int frames;
        // One gulp is being heard while the next is filled.
        world.Latency = SDL_GetAudioDeviceFormat(SDL_GetAudioStreamDevice(stream), &real, &frames) ? 2 * frames : 1024;
        SDL_ResumeAudioStreamDevice(stream);
        return true;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(IntPtr self, SDL_AudioStream* stream, int neededBytes, int totalBytes)
    {
        var device = (SoundDevice)GCHandle.FromIntPtr(self).Target!;
        for (int frames = (neededBytes + FrameSize - 1) / FrameSize; frames > 0; frames -= SoundWorld.BlockLength)
        {
            var part = device.samples.AsSpan(0, Math.Min(frames, SoundWorld.BlockLength) * Channels);
            device.Fill(part);
            fixed (float* first = part) SDL_PutAudioStreamData(stream, (IntPtr)first, part.Length * sizeof(float));
        }
    }

    private void Fill(Span<float> part)
    {
        if (!hasFailed)
        {
            try
            {
                world.Fill(part);
                return;
            }
            catch (Exception fault)
            {
                // Let out into the driver, it would end the program.
                hasFailed = true;
                Log.Exception(fault);
            }
        }
        part.Clear();
    }
}
