using Tidewick.Engine.Mixing;

namespace Tidewick.Engine;

public sealed partial class SoundSource
{
    private static readonly SoundFilter[] NoFilters = [];

    private Strip? strip; // only for those that ever sound
    private SoundFilter[] filters = NoFilters;

    // The sound that plays: its number among all that this source played, where it began, and how far it has come, in samples of the clip.
    private ClipData? take;
    private int cue;
    private double from, played;

    private Vector3 lastPosition, velocity;

    /// <summary>False as soon as the clip has ended, and while paused.</summary>
    public bool IsPlaying => IsBusy && !IsPaused;
    public bool IsPaused { get; private set; }

    /// <summary>Playing, paused, or waiting for its clip to be made.</summary>
    internal bool IsBusy { get; private set; }

    /// <summary>Seconds into the clip, as heard now: a clock for whatever moves with the sound.</summary>
    public float Time
    {
        get => clip == null ? 0f : (float)(Position / clip.Rate);
        set => Position = clip == null ? 0 : value * clip.Rate;
    }

    public int TimeInSamples
    {
        get => (int)Position;
        set => Position = value;
    }

    private double Position
    {
        get => take is null ? from : loop ? Resampler.Wrap(from + played, take.Length) : Math.Clamp(from + played, 0, take.Length);
        set
        {
            (from, played) = (value > 0 ? value : 0, 0); // 0 also for what is no number
            cue++;
        }
    }

    /// <summary>Plays the clip from its start, or from the time that was set since the last stop.</summary>
    public void Play()
    {
        if (clip == null || !IsActive) return;

        if (IsBusy) Position = 0;
        (IsBusy, IsPaused, take) = (true, false, null);
        cue++;
        if (!World.Current.Sound.IsUnheard) clip.Load();
        (lastPosition, velocity) = (Transform.Position, Vector3.Zero);
    }

    public void Stop()
    {
        (IsBusy, IsPaused, take) = (false, false, null);
        (from, played) = (0, 0);
    }

    public void Pause() => IsPaused = IsBusy;
    public void Resume() => IsPaused = false;

    /// <summary>The samples of one channel that are heard about now, before filters: for meters and moving mouths.</summary>
    public void ReadOutput(Span<float> into, int channel = 0)
    {
        into.Clear();
        if (!IsPlaying || take is null || mute) return;

        var samples = take.Samples.Span;
        int at = (int)Position, of = Math.Min(channel, take.Channels - 1);
        for (int i = 0; i < into.Length && (at + i) * take.Channels < samples.Length; i++)
            into[i] = samples[((at + i) * take.Channels) + of] * volume;
    }

    protected internal override void OnEnabled()
    {
        World.Current.Sound.Add(this);
        if (playOnEnable) Play();
    }

    protected internal override void OnDisabled()
    {
        Stop();
        World.Current.Sound.Remove(this);
    }

    /// <summary>Learns how far the mixer has got.</summary>
    /// <param name="ahead">Samples that are mixed but not yet heard.</param>
    internal void Follow(Mixdown mixdown, double ahead)
    {
        if (!IsBusy || take is null || strip is null) return;

        StripReport report;
        int block;
        do
        {
            block = mixdown.Blocks;
            report = strip.ReportOf(block);
            Interlocked.MemoryBarrier();
        }
        while (mixdown.Blocks != block); // it may have been written while it was read

        if (report.Cue != cue) return; // not begun yet
        if (report.HasEnded)
        {
            Stop();
            return;
        }
        double heard = report.Played - (ahead * report.Speed);
        played = report.Speed < 0 ? Math.Min(played, heard) : Math.Max(played, heard);
    }

    /// <summary>What the mixer is to do with this source; false when there is nothing to do.</summary>
    internal bool Order(SoundWorld world, float seconds, ref StripOrder order)
    {
        FindFilters(world.IsUnheard);
        if (IsBusy && take is null) TakeClip(world);
        if (!IsBusy && filters.Length == 0) return false;

        order.Strip = strip ??= new();
        order.Clip = take;
        order.Cue = cue;
        order.From = from;
        order.IsPaused = IsPaused;
        order.IsLoop = loop;
        order.Volume = mute ? 0 : volume;
        order.Filters = bypassFilters ? NoFilters : filters;
        (order.Desk, order.Channel) = output == null ? (null, 0) : (world.DeskOf(output.Mixer), output.Place);
        float shift = Locate(world.Listener, world.ListenerVelocity, seconds, out order.Place);
        order.Speed = (take?.Rate ?? SoundWorld.Rate) / (double)SoundWorld.Rate * pitch * shift;
        // What is no number would silence all that is mixed with it: the sound goes on, and nobody hears it.
        if (!double.IsFinite(order.Speed + order.Volume + order.Place.Sum)) (order.Speed, order.Volume, order.Place) = (1, 0, default);
        return true;
    }

    private void TakeClip(SoundWorld world)
    {
        take = (world.IsUnheard && filters.Length == 0 ? clip!.Unheard : null) ?? clip!.NextTake(canWait: world.IsOffline);
        if (take is null && clip!.State == SoundClipState.Failed) Stop();
        if (take is not null && from >= take.Length) (from, played) = (0, 0);
    }

    /// <summary>Where and how loud it is heard. Returns by what its own motion and the listener's change the pitch.</summary>
    private float Locate(SoundListener? listener, Vector3 listenerVelocity, float seconds, out Place place)
    {
        var position = Transform.Position;
        velocity = SoundWorld.Velocity(velocity, lastPosition, position, seconds);
        lastPosition = position;

        var way = listener == null ? Vector3.Zero : position - listener.Transform.Position;
        float distance = way.Length, part = maxDistance > 0 ? Math.Min(1, distance / maxDistance) : 1;
        float blend = Fit(ref spatialBlendCurve)?.Evaluate(part) ?? spatialBlend;
        float gain = Maths.Lerp(1, Fade(distance, part), blend);
        float reverb = bypassReverb || output == null ? 0 : gain * (Fit(ref reverbMixCurve)?.Evaluate(part) ?? reverbMix) * output.Mixer.ToRoom(output.Place);
        float flat = gain * (1 - blend), left = flat * Math.Min(1, 1 - pan), right = flat * Math.Min(1, 1 + pan);
        if (blend <= 0 || listener == null)
        {
            place = new(left, right, default, default, reverb);
            return 1;
        }

        // Right at the head there is no side; a wide source has less of one.
        var towards = distance > 0 ? listener.Transform.ToLocalDirection(way / distance) : Vector3.Zero;
        float point = Math.Min(1, distance / 0.25f) * (1 - ((Fit(ref spreadCurve)?.Evaluate(part) ?? spread) / 180));
        float side = towards.x * point, ahead = towards.z * point;
        gain *= blend;
        place = new(left, right, Ear.Hear(-side, ahead, gain, !spatialize), Ear.Hear(side, ahead, gain, !spatialize), reverb);
        return Shift(distance > 0 ? way / distance : Vector3.Zero, listenerVelocity, blend);
    }

    private float Fade(float distance, float part) => rolloff switch
    {
        Rolloff.Custom when Fit(ref rolloffCurve) is { } curve => Math.Clamp(curve.Evaluate(part), 0, 1),
        Rolloff.Linear => 1 - Maths.InverseLerp(minDistance, maxDistance, distance),
        _ => distance <= minDistance ? 1 : minDistance / Math.Min(distance, MathF.Max(minDistance, maxDistance)),
    };

    private float Shift(Vector3 way, Vector3 listenerVelocity, float blend)
    {
        const float soundSpeed = 340;
        float strength = doppler * blend, most = soundSpeed * 0.5f;
        float towardsSource = Math.Clamp(Vector3.Dot(listenerVelocity, way) * strength, -most, most);
        float awayFromListener = Math.Clamp(Vector3.Dot(velocity, way) * strength, -most, most);
        return (soundSpeed + towardsSource) / (soundSpeed + awayFromListener);
    }

    /// <summary>The active filters on this object: those that muffle, double and distort in this order, then the others as they stand.</summary>
    /// <param name="isUnheard">Nobody listens.</param>
    private void FindFilters(bool isUnheard)
    {
        int count = 0;
        bool isSame = true;
        foreach (var component in SceneObject.Components)
        {
            if (component is not SoundFilter { IsActive: true } filter || (isUnheard && filter.IsForEarsAlone)) continue;

            isSame &= count < filters.Length && Array.IndexOf(filters, filter) >= 0;
            count++;
        }
        if (isSame && count == filters.Length) return;

        filters =
        [
            .. SceneObject.All<SoundFilter>().Where(isUnheard ? static f => f.IsActive && !f.IsForEarsAlone : static f => f.IsActive).OrderBy(static f => f.Rank)
        ];
    }
}
