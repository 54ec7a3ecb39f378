/*
 * Moves the stage's scenery, spotlight and curtain. OnFrame does the work: it places the back
 * drops by their sliders, steers the light, then turns the crank's rotation into curtainTime. A
 * brain shares the light and curtain with the guests: SetLightTarget and CurtainMove only store a
 * goal, complete at once and leave the way there to the following frames. Buttons and lever come
 * in through events that OnEnabled attaches and OnDisabled detaches, and they end in ShowColor, as
 * a brain's colours do. OnStarted has to note the starting positions before the first frame reads
 * them.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>A small stage that guests work by hand while a brain plays on it: scenery, a
/// spotlight and a curtain. It keeps the props of the play in mind.</summary>
public partial class StageController : BrainControlledModule
{
    private const float Raised = 0.3f; // of the curtain's way
    private const float LightMoved = 0.5f; // metres
    private const float BackDropDepth = 6f, SpotRadius = 3.5f, SpotSpeed = 8f, HandleReturn = 4f;

    private static readonly PropertyName TintColor = "_Color";
    private static readonly Color WarmWhite = new(1f, 247f / 255f, 221f / 255f);

    // Set in the scene: the spotlight.
    [Authored] private Transform lightTarget;
    [Authored] private GrabbableHinge lightController;
    [Authored] private PushableButton lightButtonRed, lightButtonGreen, lightButtonBlue;
    [Authored] private MeshRenderer lightCone1, lightCone2;
    [Authored] private Light light1, light2;
    [Authored] private GrabbableSlider lever1;
    [Authored] private float beamOpacity = 10f / 255f;

    // The curtain, which a crank moves.
    [Authored] private GrabbableHinge curtainHinge;
    [Authored] private Animator curtainAnim;
    [Authored] private float curtainMoveSpeed = 1f;

    /// <summary>How much of the way a degree of the crank moves it.</summary>
    [Authored] private float curtainPerDegree = 0.001f;

    // Scenery, each with its slider.
    [Authored] private Transform[] backDrops = [];
    /// <summary>
    /// Paired with backDrops by index. OnFrame reads a slider for each back drop, so this must not
    /// be the shorter array.
    /// </summary>
    [Authored] private GrabbableSlider[] backDropSliders = [];
    [Authored] private AudienceController Audience;

    private Vector3[] backDropStarts = [];
    private Transform lightTarget2;
    private Vector3 lightTargetStart, lightTargetOffset, lastCrankSide;
    /// <summary>
    /// Kept while the light is off, so that the lever can bring back the same colour.
    /// </summary>
    private Color storeColor = Color.White;
    private float lightIntensity, curtainTime;
    private float? curtainTarget;
    private bool lightOn = true;

    /// <summary>
    /// Setting it goes through ShowColor alone, so a colour put back from a saved game leaves the
    /// light on or off as it was.
    /// </summary>
    public Color LampColor
    {
        get => storeColor;
        set => ShowColor(value);
    }

    /// <summary>
    /// Notes how the scene was set up, because back drops and light are placed relative to these
    /// positions. The intensity of light1 is later used for both lamps.
    /// </summary>
    protected override void OnStarted()
    {
        (lightTargetStart, lightIntensity, lastCrankSide) = (lightTarget.Position, light1.Intensity, curtainHinge.Transform.Right);
        backDropStarts = Array.ConvertAll(backDrops, static b => b.Position);
        ShowColor(storeColor);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        foreach (var button in Buttons) button.OnButtonPushed += ColorButtonPushed;
        lever1.OnSliderActivated += LightSwitchedOff;
        lever1.OnSliderDeactivated += LightSwitchedOn;
        curtainHinge.OnAxisValueChanged += CrankMoved;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var button in Buttons) button.OnButtonPushed -= ColorButtonPushed;
        lever1.OnSliderActivated -= LightSwitchedOff;
        lever1.OnSliderDeactivated -= LightSwitchedOn;
        curtainHinge.OnAxisValueChanged -= CrankMoved;
    }

    protected override void OnFrame()
    {
        // Both ends of a slider have some play: up to about 0.083 the back drop stays at its
        // start, from about 0.917 it is all 6 metres down. Halfway, 0.5 * 1.2 - 0.1 = 0.5 gives 3
        // metres.
        for (int i = 0; i < backDrops.Length; i++)
            backDrops[i].Position = backDropStarts[i] - (Vector3.Up * (Maths.Clamp01((backDropSliders[i].NormalizedAxisValue * 1.2f) - 0.1f) * BackDropDepth));
        SteerLight();
        MoveCurtain();
    }

    // ---- light ----

    public void SetLightTarget(BrainEffectInstance effect, UniqueObjectData target)
    {
        // An object that is not found gives null, which leaves the light where it is, and the
        // effect still completes.
        lightTarget2 = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(target) is { } found ? found.Transform : null;
        Complete(effect);
    }

    public void ClearLightTarget(BrainEffectInstance effect)
    {
        lightTarget2 = null;
        Complete(effect);
    }

    public void SetLightColor(BrainEffectInstance effect, Color color)
    {
        // Also turns the light on if the lever had switched it off; the lever itself is not moved.
        SwitchLight(true, color);
        Complete(effect);
    }

    private PushableButton[] Buttons => [lightButtonRed, lightButtonGreen, lightButtonBlue];

    private void ColorButtonPushed(PushableButton button)
    {
        if (lightOn) ShowColor(button == lightButtonRed ? new Color(1f, 0f, 0f) : button == lightButtonBlue ? new Color(0f, 0f, 1f) : WarmWhite);
    }

    private void LightSwitchedOff(GrabbableSlider lever) => SwitchLight(false, storeColor);
    private void LightSwitchedOn(GrabbableSlider lever) => SwitchLight(true, storeColor);

    private void SwitchLight(bool isOn, Color color)
    {
        // Set before ShowColor, which reads it to decide whether the beams are visible.
        lightOn = isOn;
        ShowColor(color);
        light1.Intensity = light2.Intensity = isOn ? lightIntensity : 0f;
    }

    private void ShowColor(Color color)
    {
        storeColor = color;
        light1.Color = light2.Color = color;
        var beam = color with { a = lightOn ? beamOpacity : 0f };
        lightCone1.Material.SetColor(TintColor, beam);
        lightCone2.Material.SetColor(TintColor, beam);
    }

    private void SteerLight()
    {
        if (lightController.Grabbable.IsCurrInHand)
        {
            bool wasMoved = lightTargetOffset.Length > LightMoved;
            // The handle rests at 0.5. At 0.6 the light moves 8 * 0.2 = 1.6 metres a second, and
            // from 0.75 up or 0.25 down the clamp holds it at 4.
            lightTargetOffset.x -= Time.Delta * SpotSpeed * Math.Clamp((lightController.NormalizedAxisValue * 2f) - 1f, -0.5f, 0.5f);
            if (lightTargetOffset.Length > SpotRadius) lightTargetOffset = lightTargetOffset.Normalized * SpotRadius;
            lightTarget.Position = lightTargetStart + lightTargetOffset;
            // Reported only in the frame that crosses the distance, not in each frame beyond it.
            // Coming back within it and leaving again reports anew.
            if (!wasMoved && lightTargetOffset.Length > LightMoved) lightController.Get<WorldItem>().Report(WorldEvents.USED);
        }
        else
            lightController.SetNormalizedAxisValue(Maths.MoveTowards(lightController.NormalizedAxisValue, 0.5f, HandleReturn * Time.Delta), suppressSounds: true);
        if (lightTarget2 == null) return;

        // Runs after the handle, from wherever the light is now. It slows as it nears the target:
        // 4.2 metres a second at 2 metres, with 0.2 added so that it does arrive.
        var (from, to) = (lightTarget.Position, lightTarget2.Position);
        lightTarget.Position = Vector3.MoveTowards(from, to, ((Vector3.Distance(from, to) * 2f) + 0.2f) * Time.Delta);
    }

    // ---- curtain ----

    /// <summary>Put back as it stood on another day, it moves nothing: each day begins behind the curtain.</summary>
    private void CrankMoved(LimitedIndirectGrabbableController crank)
    {
        // Without this the jump to the restored angle would count as cranking in the next
        // MoveCurtain.
        if (crank.IsBeingRestored) lastCrankSide = crank.Transform.Right;
    }

    /// <param name="position">From 0, closed, to 1.</param>
    public void CurtainMove(BrainEffectInstance effect, float position, float speed = 1f)
    {
        (curtainTarget, curtainMoveSpeed) = (Maths.Clamp01(position), speed);
        Complete(effect);
    }

    private void MoveCurtain()
    {
        var side = curtainHinge.Transform.Right;
        bool wasRaised = curtainTime > Raised;
        // Adds only the turn since the last frame, so the crank can go round many times. At 0.001
        // a degree the whole way takes 1000 degrees, nearly three turns.
        curtainTime = Maths.Clamp01(curtainTime + (Vector3.SignedAngle(side, lastCrankSide, curtainHinge.Transform.Up) * curtainPerDegree));
        lastCrankSide = side;
        // Checked before the brain's move below, so only the crank can report it. If the brain
        // raises the curtain past the mark, wasRaised is already true in the next frame.
        if (!wasRaised && curtainTime > Raised) curtainHinge.Get<WorldItem>().Report(WorldEvents.OPENED);
        if (curtainTarget is { } target)
        {
            float left = MathF.Abs(curtainTime - target);
            // Within 0.01 the goal is dropped and the crank alone moves the curtain again. Until
            // then it eases in: at speed 1 with 0.5 left it goes 1.2 a second.
            if (left < 0.01f) curtainTarget = null;
            else curtainTime = Maths.MoveTowards(curtainTime, target, ((left * 2f) + 0.2f) * Time.Delta * curtainMoveSpeed);
        }
        curtainHinge.Get<TurnsOnClick>()?.Follow(curtainTime);
        curtainAnim.Play("Open", 0, curtainTime);
    }

    // ---- public ----

    /// <summary>Completes when the crowd is quiet again.</summary>
    public void AudienceReact(BrainEffectInstance effect, SoundClip response, float duration)
    {
        Audience.React(duration, response);
        CompleteAfter(effect, duration);
    }
}
