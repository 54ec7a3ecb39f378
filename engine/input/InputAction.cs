namespace Tidewick.Engine;

/// <summary>What the player means, whatever device says it. Of several bindings the strongest counts.</summary>
/// <remarks>
/// <code>
/// Grab: { bindings: [LeftHand/Grip Keys/F] }
/// </code>
/// A binding is a device (Keys, Mouse, Pad, LeftHand, RightHand) and one of its controls; a stick's name, as in
/// <c>Pad/LeftStick</c>, stands for both its axes. With a minus before it, a control counts the other way: <c>[-Keys/Left Keys/Right]</c>.
/// </remarks>
public sealed class InputAction : Asset
{
    [Authored] private string[] bindings = [];
    private Binding[] bound = [];

    public InputAction() { }

    public InputAction(params string[] bindings)
    {
        this.bindings = bindings;
        OnLoaded();
    }

    /// <summary>What it listens to, as written: <c>Mouse/Left</c>.</summary>
    public IReadOnlyList<string> Bindings => bindings;

    /// <summary>Until it is enabled, an action rests.</summary>
    public bool IsEnabled { get; private set; }

    public bool IsDown => Read().IsDown;
    public bool WentDown => Read().WentDown;
    public bool WentUp => Read().WentUp;
    public float Value => Read().Value;

    /// <summary>One more of its bindings went down, also while another one stays so.</summary>
    public bool WentDownAgain => IsEnabled && Array.Exists(bound, static b => b.Control.WentDown);

    /// <summary>The deflection of a stick; a single control counts along x.</summary>
    public Vector2 Value2D
    {
        get
        {
            var strongest = Vector2.Zero;
            foreach (var binding in IsEnabled ? bound : [])
                if (binding.Deflection is var d && d.LengthSquared > strongest.LengthSquared) strongest = d;
            return strongest;
        }
    }

    public void Enable() => IsEnabled = true;
    public void Disable() => IsEnabled = false;

    protected internal override void OnLoaded()
    {
        bound = [.. bindings.Select(Binding.Find).OfType<Binding>()];
        foreach (string text in bindings)
            if (Binding.Find(text) is null) Log.Error($"{Name}: '{text}' is no binding; write a device and its control, such as LeftHand/Trigger", this);
    }

    private Control Read()
    {
        float value = 0, before = 0;
        foreach (var binding in IsEnabled ? bound : [])
        {
            var control = binding.Control;
            if (MathF.Abs(control.Value) > MathF.Abs(value)) value = control.Value;
            if (MathF.Abs(control.Before) > MathF.Abs(before)) before = control.Before;
        }
        return new(value, before);
    }

    private readonly record struct Binding(string Device, int X, int Y, float Sign = 1f)
    {
        /// <summary>How far a stick is pushed, or the single control.</summary>
        public Control Control
        {
            get
            {
                if (Rests) return default;

                var x = Controls.At(X);
                if (Y < 0) return new(x.Value * Sign, x.Before * Sign);

                var y = Controls.At(Y);
                return new(new Vector2(x.Value, y.Value).Length, new Vector2(x.Before, y.Before).Length);
            }
        }

        public Vector2 Deflection => Rests ? default : new Vector2(Controls.At(X).Value, Y < 0 ? 0 : Controls.At(Y).Value) * Sign;

        /// <summary>While the player writes, keys are letters; and what is clicked on a panel is no click into the world behind.</summary>
        private bool Rests => (Device == "Keys" && Input.Keys.IsTyping)
            || (Device == "Mouse" && (Panel.HasMouse || Panel.WantsMouse))
            || (Device == "Pad" && Input.Pad.IsLent);

        private ControlSet Controls => Of(Device)!;

        public static Binding? Find(string text)
        {
            if (text.StartsWith('-')) return Find(text[1..]) is { } other ? other with { Sign = -other.Sign } : null;
            if (text.Split('/') is not [var device, var name] || Of(device) is not { } controls) return null;
            if (controls.Find(name) is >= 0 and var single) return new(device, single, -1);

            var (x, y) = (controls.Find(name + "X"), controls.Find(name + "Y"));
            return x >= 0 && y >= 0 ? new(device, x, y) : null;
        }

        private static ControlSet? Of(string device) => device switch
        {
            "Keys" => Input.Keys,
            "Mouse" => Input.Mouse,
            "Pad" => Input.Pad,
            "LeftHand" => Input.LeftHand.Controls,
            "RightHand" => Input.RightHand.Controls,
            _ => null,
        };
    }
}
