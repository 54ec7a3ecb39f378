using System.Collections;
using QuillfenVR;

/// <summary>Sends what the onlookers see to the resort's large screens, which take a moment to tune in.</summary>
public class MRCCastingManager : SingletonBehaviour<MRCCastingManager>
{
    private const float SecondsToTuneIn = 2f;

    [Authored] private CameraBlitter blitter;
    [Authored] private Vector2 castingResolution = new(960f, 540f);

    private Routine toggling;
    private bool isWanted;

    /// <summary>It went on the air, or off.</summary>
    public event Action<MRCCastingManager> IsCastingDidChange = delegate { };

    public bool IsCasting { get; private set; }

    /// <summary>Null while nobody casts.</summary>
    public RenderTarget CastingRenderTexture { get; private set; }

    /// <summary>The size of its picture in pixels. It stays as it is during a cast.</summary>
    public Vector2 CastingResolution
    {
        get => castingResolution;
        set
        {
            if (IsCasting) Log.Warning("Can't switch casting resolution when already casting.");
            else castingResolution = value;
        }
    }

    public void StartCasting() => Want(true);
    public void StopCasting() => Want(false);

    private void Want(bool isOn)
    {
        isWanted = isOn;
        if (isWanted != IsCasting) StartOnce(ref toggling, Toggle());
    }

    /// <summary>Who changes their mind meanwhile gets what they want in the end.</summary>
    private IEnumerator Toggle()
    {
        while (isWanted != IsCasting)
        {
            yield return Wait.Seconds(SecondsToTuneIn);
            if (isWanted != IsCasting) Switch(isWanted);
        }
    }

    private void Switch(bool isOn)
    {
        IsCasting = isOn;
        if (isOn)
        {
            CastingRenderTexture = new RenderTarget((int)castingResolution.x, (int)castingResolution.y) { Name = "Cast" };
            blitter.AddBlitTarget(CastingRenderTexture);
        }
        else
        {
            blitter.RemoveBlitTarget(CastingRenderTexture);
            Destroy(CastingRenderTexture);
            CastingRenderTexture = null;
        }
        IsCastingDidChange(this);
    }

    protected override void OnDisabled()
    {
        isWanted = false;
        if (IsCasting) Switch(false);
    }
}

/// <summary>A large screen for all to see. Without a cast it shows what hangs before it: a card, for one.</summary>
public class CastingScreen : Component
{
    [Authored] private Picture picture;
    [Authored] private SceneObject card;

    protected override void OnEnabled()
    {
        MRCCastingManager.Instance.IsCastingDidChange += Show;
        Show(MRCCastingManager.Instance);
    }

    protected override void OnDisabled() => MRCCastingManager.Instance?.IsCastingDidChange -= Show;

    private void Show(MRCCastingManager casting)
    {
        picture.Texture = casting.CastingRenderTexture;
        picture.Enabled = casting.IsCasting;
        card.SetActive(!casting.IsCasting);
    }
}
