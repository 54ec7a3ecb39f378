/*
 * Keeps the clip states of one player and turns them, step by step, into values on objects and
 * calls to components. Advance runs a whole step: enabled states move on and put their events into
 * a shared list, Sample blends and writes the pose, ended states stop, the queue gets its turn,
 * and the events are called last. What Play and PlayQueued start first shows at the next Sample.
 * Find makes an animated value at first need, and clips that change the same thing of the same
 * object share it.
 */
using System.Globalization;
using System.Reflection;

namespace Tidewick.Engine;

/// <summary>Moves the clips of one player on and blends them into a pose.</summary>
internal sealed class ClipMixer(Component player)
{
    private readonly List<ClipState> playing = [];
    /// <summary>
    /// A waiting state stands in States too, not enabled until StartQueued plays it.
    /// </summary>
    private readonly List<(ClipState State, float FadeSeconds)> queue = [];
    private readonly Dictionary<(Transform, (TrackKind, string, string)), AnimatedValue> valuesBySlot = [];
    private readonly List<AnimatedValue> values = [];
    private readonly List<ClipEvent> due = [];

    public List<ClipState> States { get; } = [];
    public ClipWrap Wrap { get; set; }

    public bool IsPlaying
    {
        get
        {
            foreach (var state in States)
                if (state.Enabled) return true;
            return false;
        }
    }

    public ClipState? Find(string name)
    {
        // One-start copies bear the name of their model, so they are passed over: a name leads to
        // the clip's lasting state.
        foreach (var state in States)
            if (!state.IsOneStart && state.Name == name) return state;
        return null;
    }

    public ClipState Add(AnimationClip clip, string name)
    {
        if (Find(name) is { } known)
        {
            if (known.Clip == clip) return known;
            Remove(known);
        }
        var state = new ClipState(this, name, clip) { Layer = clip.Layer };
        States.Add(state);
        return state;
    }

    public void Remove(ClipState state)
    {
        States.Remove(state);
        queue.RemoveAll(q => q.State == state);
    }

    /// <summary>Starts a clip at once, or lets it come in over some seconds while the others of its layer go.</summary>
    public void Play(ClipState state, float fadeSeconds = 0, bool stopAllLayers = false)
    {
        // Runs backwards because Stop takes one-start states out of the list. A state that fades
        // to 0 stops itself later, in its own Advance.
        for (int i = States.Count - 1; i >= 0; i--)
        {
            var other = States[i];
            if (other == state || !other.Enabled || (other.Layer != state.Layer && !stopAllLayers)) continue;

            if (fadeSeconds > 0) other.FadeTo(0, fadeSeconds);
            else Stop(other);
        }
        // A clip that stood still fades in from 0; one that is playing goes on from its present
        // weight and time.
        if (!state.Enabled && fadeSeconds > 0) state.Weight = 0;
        state.Start();
        state.FadeTo(1, fadeSeconds);
    }

    public ClipState PlayQueued(ClipState model, float fadeSeconds, ClipQueue when)
    {
        var state = new ClipState(model);
        States.Add(state);
        if (when == ClipQueue.Now) Play(state, fadeSeconds);
        else queue.Add((state, fadeSeconds));
        StartQueued();
        return state;
    }

    public void Stop(ClipState state)
    {
        state.Stop();
        if (state.IsOneStart) States.Remove(state);
    }

    public void StopAll()
    {
        // Queued states that never started leave States through Stop, as they are one-start; the
        // queue must be emptied too, or they would still be played.
        queue.Clear();
        for (int i = States.Count - 1; i >= 0; i--) Stop(States[i]);
    }

    public void Advance(float seconds)
    {
        if (!IsPlaying && queue.Count == 0) return;

        for (int i = States.Count - 1; i >= 0; i--)
        {
            if (!States[i].Enabled) continue;

            States[i].Advance(seconds);
            // A state that has faded out stopped itself just now. Ordinary ones stay for the next
            // Play.
            if (!States[i].Enabled && States[i].IsOneStart) States.RemoveAt(i);
        }
        // Ending states are still enabled here, so their last moment gets into the pose; Stop then
        // sets their time back to 0.
        Sample();
        for (int i = States.Count - 1; i >= 0; i--)
            if (States[i].IsEnding) Stop(States[i]);
        // Comes after the stops, since an ended state holds up the queue as long as it is enabled.
        // Events come last because their methods may start, stop or remove clips.
        StartQueued();
        CallEvents();
    }

    /// <summary>Poses the objects as the enabled states stand.</summary>
    public void Sample()
    {
        playing.Clear();
        foreach (var state in States)
        {
            if (!state.Enabled || state.Weight * state.LayerWeight <= 0) continue;

            // Sorts by layer, highest first, and keeps the order of States within a layer: layers
            // 0, 2, 1 become 2, 1, 0.
            int at = playing.Count;
            while (at > 0 && playing[at - 1].Layer < state.Layer) at--;
            playing.Insert(at, state);
            // New values may join the list here.
            _ = state.Values;
        }
        // Needs the list complete: a value that joined later would miss its Begin and break this
        // loop.
        foreach (var value in values) value.Begin();
        for (int i = 0; i < playing.Count; i++)
        {
            var state = playing[i];
            var tracks = state.Clip.Tracks;
            float moment = state.Moment, weight = state.Weight * state.LayerWeight;
            for (int k = 0; k < tracks.Length; k++)
            {
                if (state.Values[k] is not { } value) continue;

                // An additive clip gives its start and its present moment, so that only the
                // difference counts.
                if (state.IsAdditive) value.Add(value.At(tracks[k], 0), value.At(tracks[k], moment), weight);
                else value.Blend(value.At(tracks[k], moment), weight);
            }
            // The layer is closed once its last state is in, for all values, also those it didn't
            // touch.
            if (i + 1 < playing.Count && playing[i + 1].Layer == state.Layer) continue;

            foreach (var value in values) value.EndLayer();
        }
        // Switching an object on runs its components' code, which may come back here.
        for (int i = 0; i < values.Count; i++) values[i].End();
    }

    public AnimatedValue? Find(ClipTrack track)
    {
        var owner = AnimatedValues.FindOwner(player.Transform, track.Target);
        if (owner is null) return null;
        // The slot leaves out whether a track is absolute or relative: Position and Shift on one
        // object find the same value.
        if (valuesBySlot.TryGetValue((owner, track.Slot), out var known)) return known;
        if (AnimatedValues.Make(owner, track) is not { } value) return null;

        // Done once, when the value is made, and not again for later clips that share it.
        value.KeepRest();
        values.Add(value);
        return valuesBySlot[(owner, track.Slot)] = value;
    }

    /// <summary>Notes the events that lie on a state's way; the start counts, the end is left for the next step.</summary>
    public void FindEvents(ClipState state, float from, float to)
    {
        float length = state.Length;
        bool isLooping = state.ActualWrap is ClipWrap.Loop or ClipWrap.PingPong && length > 0;
        foreach (var call in state.Clip.Events)
        {
            if (!isLooping)
            {
                if (IsOnWay(call.Time)) due.Add(call);
                continue;
            }
            // Each lap passes it once; there and back again passes it twice.
            float lap = state.ActualWrap == ClipWrap.PingPong ? length * 2 : length;
            // Times count on through the laps, so each event is tried in each lap touched. With
            // length 2, a step from 3.5 to 4.5 tries the laps from 2 and 4; an event at 0.25 is
            // met at 4.25.
            for (float start = MathF.Floor(MathF.Min(from, to) / lap) * lap; start <= MathF.Max(from, to); start += lap)
            {
                if (IsOnWay(start + call.Time)) due.Add(call);
                // The way back mirrors the time: with length 2 a lap is 4, and an event at 0.5
                // comes at 0.5 and 3.5.
                if (state.ActualWrap == ClipWrap.PingPong && IsOnWay(start + lap - call.Time)) due.Add(call);
            }
        }

        // Leaving out the end keeps an event on the border of two steps from being called twice.
        // An ending state has no next step, so there the end counts.
        bool IsOnWay(float time) =>
            to > from ? (time >= from && time < to) || (state.IsEnding && time == to)
            : (time <= from && time > to) || (state.IsEnding && time == to);
    }

    private void StartQueued()
    {
        while (queue.Count > 0)
        {
            var (state, fadeSeconds) = queue[0];
            // Only the first in the queue is looked at; while it waits, those behind it wait too,
            // whatever their layer. Once played, it may itself hold up the next.
            foreach (var other in States)
                if (other != state && other.Layer == state.Layer && other.HoldsUpQueue) return;

            queue.RemoveAt(0);
            Play(state, fadeSeconds);
        }
    }

    private void CallEvents()
    {
        if (due.Count == 0) return;

        // Copied and cleared first, so that a called method that moves the mixer on can add events
        // without disturbing this loop.
        var calls = due.ToArray();
        due.Clear();
        foreach (var call in calls) Call(call);
    }

    private void Call(ClipEvent call)
    {
        bool isHeard = false;
        // Each component that has the method gets the call. The copy allows the method to add or
        // remove components.
        foreach (var component in player.SceneObject.Components.ToArray())
        {
            foreach (var method in component.GetType().GetMember(call.Method, MemberTypes.Method, BindingFlags.Instance | BindingFlags.Public))
            {
                var wanted = ((MethodInfo)method).GetParameters();
                // Overloads are told apart by the number of parameters alone; the first that fits
                // is taken, and its parameter type decides what the text is converted to.
                if (wanted.Length != (call.Argument is null ? 0 : 1)) continue;

                // Set before the conversion, so a bad argument is logged as an exception and not
                // as a missing method.
                isHeard = true;
                try
                {
                    object?[] arguments = call.Argument is null
                        ? []
                        : [Convert.ChangeType(call.Argument, wanted[0].ParameterType, CultureInfo.InvariantCulture)];
                    ((MethodInfo)method).Invoke(component, arguments);
                }
                catch (Exception fault)
                {
                    // Reflection wraps what the method throws; the inner exception is the one that
                    // tells. The other components still get their call.
                    Log.Exception(fault is TargetInvocationException { InnerException: { } inner } ? inner : fault, component);
                }
                break;
            }
        }
        if (!isHeard) Log.Error($"{player.Name}: a clip calls '{call.Method}', which no component has", player);
    }
}
