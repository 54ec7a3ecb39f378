using SDL;
using static SDL.SDL3;

namespace Tidewick.Engine;

/// <summary>Hears the player for as long as it is open. Nothing is kept.</summary>
public sealed unsafe class Microphone : IDisposable
{
    /// <summary>Samples a second: enough for a voice.</summary>
    public const int Rate = 16000;

    private SDL_AudioStream* stream;

    private Microphone(SDL_AudioStream* stream) => this.stream = stream;

    /// <summary>None where the computer has no microphone, or gives none away.</summary>
    public static Microphone? Open()
    {
        if (World.Current.Sound.IsOffline || !SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) return null;

        var wanted = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = 1, freq = Rate };
        var stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_RECORDING, &wanted, null, IntPtr.Zero);
        if (stream is not null && SDL_ResumeAudioStreamDevice(stream)) return new(stream);

        Log.Info($"There is no microphone: {SDL_GetError()}");
        if (stream is not null) SDL_DestroyAudioStream(stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        return null;
    }

    /// <summary>What was heard since the last call, as far as there is room for it.</summary>
    /// <returns>How many samples that is.</returns>
    public int Read(Span<float> samples)
    {
        fixed (float* first = samples) return stream is null
            ? 0
            : Math.Max(0, SDL_GetAudioStreamData(stream, (IntPtr)first, samples.Length * sizeof(float)) / sizeof(float));
    }

    public void Dispose()
    {
        if (stream is null) return;

        SDL_DestroyAudioStream(stream);
        stream = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }
}
