namespace Tidewick.Engine;

/// <summary>What an animator shows on one layer.</summary>
/// <param name="Hash">The number of the state's name.</param>
/// <param name="NormalizedTime">1 is the end of the clip; it goes on counting.</param>
/// <param name="Length">Seconds.</param>
/// <param name="IsLooping">The clip starts anew at its end.</param>
public readonly record struct AnimatorStateInfo(int Hash, float NormalizedTime, float Length, bool IsLooping)
{
    public bool IsName(string state) => Hash == Animator.Hash(state);
}

/// <summary>Chooses clips by state: code names a state, or sets parameters that lead there.</summary>
/// <remarks><see cref="AnimatorStates"/> tells how states are written.</remarks>
public sealed class Animator : Component
{
    // Set in the template.
    [Authored] private AnimatorStates? states;
    [Authored] private float speed = 1;

    private readonly Dictionary<int, float> parameters = [];
    private readonly HashSet<int> triggers = [];
    private ClipMixer? mixer;
    private Layer[] layers = [];

    /// <summary>The number of a state's or parameter's name, for calls in every frame.</summary>
    public static int Hash(string name) => StableHash.Of(name);

    public float Speed
    {
        get => speed;
        set => speed = value;
    }

    public int LayerCount => Layers.Length;

    // ---- parameters ----
    public void SetBool(int parameter, bool value) => parameters[parameter] = value ? 1 : 0;
    public void SetBool(string parameter, bool value) => SetBool(Hash(parameter), value);
    public bool GetBool(int parameter) => GetFloat(parameter) > 0.5f;
    public bool GetBool(string parameter) => GetBool(Hash(parameter));

    /// <summary>Sets a number at once, or lets it follow the value, nearly there after the damping time.</summary>
    /// <param name="parameter">The hash of its name.</param>
    /// <param name="value">Where it should go.</param>
    /// <param name="dampSeconds">0 for at once.</param>
    /// <param name="frameSeconds">The time that has passed; 0 for that of the frame.</param>
    public void SetFloat(int parameter, float value, float dampSeconds = 0, float frameSeconds = 0)
    {
        float from = GetFloat(parameter), passed = frameSeconds > 0 ? frameSeconds : Time.Delta;
        parameters[parameter] = dampSeconds > 0 ? from + ((value - from) * (1 - MathF.Exp(-3 * passed / dampSeconds))) : value;
    }

    public void SetFloat(string parameter, float value, float dampSeconds = 0, float frameSeconds = 0) =>
        SetFloat(Hash(parameter), value, dampSeconds, frameSeconds);
    public float GetFloat(int parameter) => parameters.GetValueOrDefault(parameter);
    public float GetFloat(string parameter) => GetFloat(Hash(parameter));

    /// <summary>Like a bool that the state it leads to switches off again.</summary>
    public void SetTrigger(int parameter)
    {
        triggers.Add(parameter);
        parameters[parameter] = 1;
    }

    public void SetTrigger(string parameter) => SetTrigger(Hash(parameter));

    public void ResetTrigger(int parameter)
    {
        if (triggers.Remove(parameter)) parameters[parameter] = 0;
    }

    // ---- layers ----

    /// <summary>-1 when there is no such layer.</summary>
    public int LayerIndex(string name) => Array.FindIndex(Layers, l => l.Plan.Name == name);

    /// <summary>Does nothing for a layer that isn't there.</summary>
    public void SetLayerWeight(int layer, float weight)
    {
        if (layer < 0 || layer >= LayerCount) return;

        Layers[layer].Weight = weight;
        foreach (var clip in Layers[layer].Clips) clip.LayerWeight = weight;
    }

    // ---- states ----

    /// <summary>Goes to a state at once. Layer -1 is the first that has it; without a time, a state that plays already goes on.</summary>
    public void Play(int state, int layer = -1, float? normalizedTime = null) => CrossFade(state, 0, layer, normalizedTime);
    public void Play(string state, int layer = -1, float? normalizedTime = null) => CrossFade(state, 0, layer, normalizedTime);

    public void CrossFade(int state, float seconds, int layer = -1, float? normalizedTime = null)
    {
        if (!TryGo(state, seconds, layer, normalizedTime)) Log.Warning($"{Name} has no animator state {state}", this);
    }

    public void CrossFade(string state, float seconds, int layer = -1, float? normalizedTime = null)
    {
        if (!TryGo(Hash(state), seconds, layer, normalizedTime)) Log.Warning($"{Name} has no animator state '{state}'", this);
    }

    public bool HasState(int layer, int state) => layer >= 0 && layer < LayerCount && Layers[layer].Find(state) >= 0;

    public AnimatorStateInfo CurrentState(int layer = 0)
    {
        if (layer < 0 || layer >= LayerCount || Layers[layer].Current < 0) return default;

        var (state, clip) = (Layers[layer].Plan.States[Layers[layer].Current], Layers[layer].Clips[Layers[layer].Current]);
        return new(state.Hash, clip.NormalizedTime, clip.Length, clip.Wrap == ClipWrap.Loop);
    }

    /// <summary>Moves on by so many seconds and poses the objects now.</summary>
    public void Advance(float seconds)
    {
        foreach (var layer in Layers) Choose(layer);
        mixer?.Advance(seconds * speed);
    }

    protected internal override void OnAnimate() => Advance(Time.Delta);

    // Others may use the animator before it wakes.
    private Layer[] Layers
    {
        get
        {
            if (mixer is not null || states == null) return layers;

            mixer = new ClipMixer(this);
            layers = [.. states!.Layers.Select((plan, i) => new Layer(plan, i, mixer, Transform))];
            foreach (var layer in layers)
                if (layer.Clips.Length > 0) Go(layer, 0, 0, null);
            return layers;
        }
    }

    private bool TryGo(int state, float seconds, int layer, float? normalizedTime)
    {
        for (int i = 0; i < LayerCount; i++)
        {
            if ((layer >= 0 && layer != i) || Layers[i].Find(state) is not (>= 0 and var place)) continue;

            Go(Layers[i], place, seconds, normalizedTime);
            return true;
        }
        return false;
    }

    private void Go(Layer layer, int place, float seconds, float? normalizedTime)
    {
        var clip = layer.Clips[place];
        if (normalizedTime is { } time) clip.NormalizedTime = time;
        else if (layer.Current != place) clip.NormalizedTime = clip.Speed < 0 ? 1 : 0;
        layer.Current = place;
        mixer!.Play(clip, seconds);
    }

    /// <summary>Follows the parameters, then the clips that have ended.</summary>
    private void Choose(Layer layer)
    {
        if (layer.Current < 0) return;

        var current = layer.Plan.States[layer.Current];
        for (int i = 0; i < layer.Plan.States.Length; i++)
        {
            var state = layer.Plan.States[i];
            if (state.Conditions.Length == 0 || (state.From.Length > 0 && !state.From.Contains(current.Hash)) || !Holds(state.Conditions)) continue;

            bool wasTriggered = false;
            foreach (var condition in state.Conditions)
            {
                if (!triggers.Contains(condition.Parameter)) continue;

                wasTriggered = true;
                ResetTrigger(condition.Parameter);
            }
            // A trigger starts even the state that is there anew.
            if (i != layer.Current || wasTriggered) Go(layer, i, state.Fade, wasTriggered ? 0 : null);
            break;
        }
        current = layer.Plan.States[layer.Current];
        var clip = layer.Clips[layer.Current];
        if (current.TimeParameter is { } parameter) clip.NormalizedTime = Maths.Clamp01(GetFloat(parameter));
        else if (current.Next is { } next && clip.NormalizedTime >= 1 && layer.Find(next) is >= 0 and var place)
            Go(layer, place, layer.Plan.States[place].Fade, null);
    }

    private bool Holds(AnimatorCondition[] conditions)
    {
        foreach (var condition in conditions)
            if (!condition.Holds(GetFloat(condition.Parameter))) return false;
        return true;
    }

    private sealed class Layer
    {
        public Layer(AnimatorLayer plan, int number, ClipMixer mixer, Transform root)
        {
            (Plan, Weight) = (plan, plan.Weight);
            Clips = new ClipState[plan.States.Length];
            for (int i = 0; i < Clips.Length; i++)
            {
                var state = plan.States[i];
                var clip = Clips[i] = mixer.Add(state.Clip, $"{plan.Name}/{state.Name}");
                clip.Layer = number;
                clip.LayerWeight = plan.Weight;
                clip.Speed = state.TimeParameter is null ? state.Speed : 0;
                // A state lasts until another one comes.
                clip.Wrap = state.Clip.Wrap is ClipWrap.Loop or ClipWrap.PingPong ? state.Clip.Wrap : ClipWrap.Hold;
                foreach (string part in plan.Limits)
                    if (AnimatedValues.FindOwner(root, part) is { } limit) clip.LimitTo(limit);
            }
        }

        public AnimatorLayer Plan { get; }
        public ClipState[] Clips { get; }
        public float Weight { get; set; }
        public int Current { get; set; } = -1;

        public int Find(int hash)
        {
            for (int i = 0; i < Plan.States.Length; i++)
                if (Plan.States[i].Hash == hash) return i;
            return -1;
        }
    }
}
