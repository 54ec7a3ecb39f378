namespace Tidewick.Engine;

/// <summary>What an animator shows on one layer.</summary>
/// <param name="NormalizedTime">1 is the end of the clip; loops go on counting.</param>
public readonly record struct AnimatorStateInfo(int Hash, float NormalizedTime, float Length, bool IsLooping)
{
    public bool IsName(string state) => Hash == Animator.Hash(state);
}

/// <summary>Chooses clips by state: code names a state, or sets parameters that lead there.</summary>
public sealed class Animator : Component
{
    /// <summary>The number of a state's or parameter's name, for calls in every frame.</summary>
    public static int Hash(string name)
    {
        uint hash = 2166136261;
        foreach (char c in name) hash = (hash ^ c) * 16777619;
        return (int)hash;
    }

    public float Speed { get; set; } = 1;

    public void SetBool(int parameter, bool value) => throw new NotImplementedException();
    public void SetBool(string parameter, bool value) => SetBool(Hash(parameter), value);
    public bool GetBool(int parameter) => throw new NotImplementedException();
    public bool GetBool(string parameter) => GetBool(Hash(parameter));

    public void SetInteger(int parameter, int value) => throw new NotImplementedException();
    public void SetInteger(string parameter, int value) => SetInteger(Hash(parameter), value);
    public int GetInteger(int parameter) => throw new NotImplementedException();
    public int GetInteger(string parameter) => GetInteger(Hash(parameter));

    /// <summary>Sets a number at once, or lets it follow the value, nearly there after the damping time.</summary>
    public void SetFloat(int parameter, float value, float dampSeconds = 0, float frameSeconds = 0) => throw new NotImplementedException();
    public void SetFloat(string parameter, float value, float dampSeconds = 0, float frameSeconds = 0) =>
        SetFloat(Hash(parameter), value, dampSeconds, frameSeconds);
    public float GetFloat(int parameter) => throw new NotImplementedException();
    public float GetFloat(string parameter) => GetFloat(Hash(parameter));

    /// <summary>Like a bool that the transition it leads to switches off again.</summary>
    public void SetTrigger(int parameter) => throw new NotImplementedException();
    public void SetTrigger(string parameter) => SetTrigger(Hash(parameter));
    public void ResetTrigger(int parameter) => throw new NotImplementedException();
    public void ResetTrigger(string parameter) => ResetTrigger(Hash(parameter));

    public int LayerCount => throw new NotImplementedException();

    /// <summary>-1 when there is no such layer.</summary>
    public int LayerIndex(string name) => throw new NotImplementedException();
    public float LayerWeight(int layer) => throw new NotImplementedException();
    public void SetLayerWeight(int layer, float weight) => throw new NotImplementedException();

    /// <summary>Goes to a state at once. Layer -1 is the first that has it; without a time, a state that plays already goes on.</summary>
    public void Play(int state, int layer = -1, float? normalizedTime = null) => throw new NotImplementedException();
    public void Play(string state, int layer = -1, float? normalizedTime = null) => Play(Hash(state), layer, normalizedTime);

    public void CrossFade(int state, float seconds, int layer = -1, float? normalizedTime = null) => throw new NotImplementedException();
    public void CrossFade(string state, float seconds, int layer = -1, float? normalizedTime = null) =>
        CrossFade(Hash(state), seconds, layer, normalizedTime);

    public bool HasState(int layer, int state) => throw new NotImplementedException();
    public AnimatorStateInfo CurrentState(int layer = 0) => throw new NotImplementedException();
    public bool IsInTransition(int layer = 0) => throw new NotImplementedException();

    /// <summary>Moves on by so many seconds and poses the objects now.</summary>
    public void Advance(float seconds) => throw new NotImplementedException();
}
