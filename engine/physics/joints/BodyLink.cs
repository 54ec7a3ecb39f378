namespace Tidewick.Engine;

/// <summary>Holds the body on this object to another one, or to a place in the world.</summary>
/// <remarks>
/// The rest pose is how the two lie to each other at the moment when the connected body, an anchor or an axis is written,
/// even if they are moved right after it. Writing one of these anew, with the same value, takes a new rest pose.
/// </remarks>
[Needs(typeof(Body))]
public abstract class BodyLink : Component
{
    [Authored] private Body? connectedBody;
    [Authored] private Vector3 anchor;
    [Authored] private Vector3 connectedAnchor;
    [Authored] private bool autoConnectedAnchor = true;
    [Authored] private bool letsCollide;
    [Authored] private float breakForce = float.PositiveInfinity;
    [Authored] private float breakTorque = float.PositiveInfinity;

    private readonly List<JointRow> rows = [];
    private PhysicsWorld? physics;
    private Vector3 force, torque; // given by ends and locks in the running step
    private bool isListed;
    private (Vector3 Own, Vector3 Other)? leftAt; // since when nothing was written that takes a new rest pose

    /// <summary>The body on this object, while the joint is on.</summary>
    private protected Body? Own { get; private set; }

    // The joint's place on either side at rest, in the body's own frame (or the world's), without scale.
    private protected (Vector3 Point, Quaternion Axes) OwnSide, OtherSide;

    /// <summary>Null holds to the world.</summary>
    public Body? ConnectedBody
    {
        get => connectedBody == null ? null : connectedBody;
        set
        {
            if (physics is not null) Disconnect();
            (connectedBody, leftAt) = (value, null);
            if (physics is not null) Connect();
        }
    }

    /// <summary>The held point, in this object's space.</summary>
    public Vector3 Anchor
    {
        get => anchor;
        set
        {
            anchor = value;
            TakeRestPose();
        }
    }

    /// <summary>The point it is held to, in the connected body's space, or in the world's without one.</summary>
    public Vector3 ConnectedAnchor
    {
        get => connectedAnchor;
        set
        {
            connectedAnchor = value;
            TakeRestPose();
        }
    }

    /// <summary>The connected anchor is wherever the anchor is in the rest pose.</summary>
    public bool AutoConnectedAnchor
    {
        get => autoConnectedAnchor;
        set
        {
            autoConnectedAnchor = value;
            TakeRestPose();
        }
    }

    /// <summary>Whether the two bodies still collide with each other.</summary>
    public bool LetsCollide { get => letsCollide; set => Set(out letsCollide, value); }

    /// <summary>Newtons at which the joint gives way. Drives don't count, only ends and locks.</summary>
    public float BreakForce { get => breakForce; set => breakForce = value; }

    /// <summary>Newton metres at which the joint gives way.</summary>
    public float BreakTorque { get => breakTorque; set => breakTorque = value; }

    /// <summary>Removes the joint, and then tells its object, as when it has borne too much.</summary>
    public void Break(float newtons)
    {
        var holder = SceneObject;
        DestroyNow(this);
        for (int i = 0; i < holder.Components.Length; i++) Guard.Run(holder.Components[i], newtons, static (c, force) => c.OnJointBroke(force));
    }

    protected internal override void OnEnabled()
    {
        physics = World.Current.Physics;
        Own = Get<Body>();
        Connect();
    }

    protected internal override void OnDisabled()
    {
        if (IsElastic) leftAt = Places;
        Disconnect();
        (physics, Own) = (null, null);
    }

    /// <summary>Keeps its anchors while it is switched off, unless it was moved meanwhile: else what hangs on it would sag anew whenever its place wakes.</summary>
    private protected virtual bool IsElastic => false;

    private (Vector3 Own, Vector3 Other) Places => (Transform.Position, connectedBody == null ? default : connectedBody.Transform.Position);

    private bool IsWhereItWas => leftAt is var (own, other) && Vector3.Distance(own, Places.Own) + Vector3.Distance(other, Places.Other) < 0.001f;

    /// <summary>False also when the connected body has been destroyed.</summary>
    private bool HoldsToWorld => ReferenceEquals(connectedBody, null);

    internal bool IsAtWork => rows.Count > 0;
    internal bool IsBreakable => IsAtWork && !(float.IsPositiveInfinity(breakForce) && float.IsPositiveInfinity(breakTorque));

    internal bool Joins(Body body) => ReferenceEquals(body, Own) || ReferenceEquals(body, connectedBody);

    /// <summary>Where the joint's axes lie on the body.</summary>
    private protected virtual Quaternion Axes => Quaternion.Identity;

    /// <summary>The axis, 0 to 2, about which the joint turns farthest.</summary>
    private protected virtual int MainAxis => 0;

    /// <summary>What the solver has to keep to.</summary>
    private protected abstract void Describe(List<JointRule> rules);

    // ---- rest pose ----

    private protected void TakeRestPose()
    {
        leftAt = null;
        if (Own == null) return;

        var (place, turn) = (Own.Position, Own.Rotation);
        OwnSide = (Vector3.Scale(anchor, Transform.WorldScale), Axes);
        var (point, axes) = (place + (turn * OwnSide.Point), turn * OwnSide.Axes);
        if (connectedBody == null)
        {
            if (autoConnectedAnchor) connectedAnchor = point;
            OtherSide = (connectedAnchor, axes);
        }
        else
        {
            var back = connectedBody.Rotation.Inverse;
            var scale = connectedBody.Transform.WorldScale;
            if (autoConnectedAnchor) connectedAnchor = Divide(back * (point - connectedBody.Position), scale);
            OtherSide = (Vector3.Scale(connectedAnchor, scale), back * axes);
        }
        Refresh();

        static Vector3 Divide(Vector3 v, Vector3 by) => new(Ratio(v.x, by.x), Ratio(v.y, by.y), Ratio(v.z, by.z));
        static float Ratio(float a, float b) => b == 0 ? 0 : a / b;
    }

    /// <summary>The anchors stay where they are on the two, whatever size these have by now.</summary>
    internal void FollowSize()
    {
        const float unnoticed = 1e-8f;
        var own = Vector3.Scale(anchor, Transform.WorldScale);
        var other = connectedBody == null ? OtherSide.Point : Vector3.Scale(connectedAnchor, connectedBody.Transform.WorldScale);
        if ((own - OwnSide.Point).LengthSquared + (other - OtherSide.Point).LengthSquared < unnoticed) return;

        (OwnSide.Point, OtherSide.Point) = (own, other);
        Refresh();
    }

    private void Connect()
    {
        if (Own == null) return; // what hangs on something has no body of its own meanwhile

        Own.Links.Add(this);
        if (connectedBody != null) connectedBody.Links.Add(this);
        physics!.Links.Add(this);
        if (IsWhereItWas) Refresh();
        else TakeRestPose();
    }

    private void Disconnect()
    {
        Loosen();
        if (Own is null) return;

        Own.Links.Remove(this);
        if (connectedBody != null) connectedBody.Links.Remove(this);
        physics!.Links.Remove(this);
    }

    // ---- the solver's side ----

    private protected void Set<T>(out T setting, T value)
    {
        setting = value;
        Refresh();
    }

    /// <summary>A setting changed: the solver learns of it before the next step.</summary>
    internal void Refresh()
    {
        if (isListed || physics is null) return;

        isListed = true;
        physics.ChangedLinks.Add(this);
    }

    internal void Loosen()
    {
        foreach (var row in rows) physics!.Remove(row);
        rows.Clear();
    }

    internal void Settle()
    {
        isListed = false;
        // Whose body is gone holds nothing, rather than to the world.
        var other = HoldsToWorld ? physics?.Ground : connectedBody!.Native;
        if (physics is null || other is null || Own!.Native is not { } native)
        {
            Loosen();
            return;
        }
        var rules = physics.Rules;
        rules.Clear();
        Describe(rules);
        if (rows.Count > 0 && !ReferenceEquals(rows[0].Body1, other)) Loosen();
        for (int i = rows.Count - 1; i >= rules.Count; i--)
        {
            physics.Remove(rows[i]);
            rows.RemoveAt(i);
        }
        while (rows.Count < rules.Count) rows.Add(physics.AddRow(other, native));

        var first = ((OtherSide.Point - (HoldsToWorld ? default : connectedBody!.Center)).ToSolver(), OtherSide.Axes.ToSolver());
        var second = ((OwnSide.Point - Own.Center).ToSolver(), OwnSide.Axes.ToSolver());
        for (int i = 0; i < rows.Count; i++) rows[i].Follow(rules[i], MainAxis, first, second);

        if (!letsCollide) physics.Contacts.Review(native);
        physics.Wake(native);
        physics.Wake(other);
    }

    // ---- after a step ----

    /// <summary>Brings together at once what has been torn too far apart.</summary>
    internal virtual void PutRight() { }

    /// <summary>The way from the connected anchor to the held point.</summary>
    private protected Vector3 Way
    {
        get
        {
            var point = Own!.Position + (Own.Rotation * OwnSide.Point);
            return connectedBody == null ? point - OtherSide.Point : point - connectedBody.Position - (connectedBody.Rotation * OtherSide.Point);
        }
    }

    /// <summary>Moves this object's body by so much against the other one, or, if that is the lighter one, the other.</summary>
    private protected void Shift(Vector3 way, Quaternion turn)
    {
        bool movesOther = connectedBody is { IsKinematic: false } && (Own!.IsKinematic || connectedBody.Mass < Own.Mass);
        if (movesOther) connectedBody!.SetPose(connectedBody.Position + way, turn.Inverse * connectedBody.Rotation);
        else if (!Own!.IsKinematic) Own.SetPose(Own.Position - way, turn * Own.Rotation);
    }

    /// <summary>Called after each substep, since the solver keeps an impulse no longer.</summary>
    internal void AddImpulses()
    {
        foreach (var row in rows)
        {
            if (row.IsDrive) continue;

            if (row.IsAngular) torque += row.Impulse.ToEngineAxis() / SolverValues.ScaleSquared;
            else force += row.Impulse.ToEngine();
        }
    }

    /// <summary>Whether the last step, which took so long, was too much for the joint.</summary>
    internal bool HasBroken(float seconds, out float newtons)
    {
        newtons = force.Length / seconds;
        float newtonMetres = torque.Length / seconds;
        (force, torque) = (default, default);
        if (newtons > breakForce) return true;
        if (newtonMetres <= breakTorque) return false;

        // Torn by a twist: those who compare the force with what the joint could bear shall find it broken all the same.
        if (float.IsFinite(breakForce)) newtons = MathF.Max(newtons, breakForce);
        return true;
    }
}
