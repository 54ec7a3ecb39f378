using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Shut its lid on a coffee cube, and coffee comes. It makes coffee of anything else, too.</summary>
public class CoffeeMakerController : Component
{
    private const float SoundVolume = 0.35f, SoundPitch = 0.7f;

    /// <summary>What a saved game puts back into the machine comes sooner, and waits for the player.</summary>
    private const float SettlingSeconds = 1f, BeforeBrewing = 0.4f;

    [Authored] private AttachPoint coffeeCubeAttachPoint;
    [Authored] private GrabbableHinge cubeLoaderHinge;
    [Authored] private GravityDispensingItem fluidDispenser;

    // Seconds.
    [Authored] private float delayBeforeDispense = 1.5f, dispenseDuration = 6f;
    [Authored] private SoundClip dispensingSound;

    private float awakeSince;
    private Routine brewing;

    protected override void OnEnabled()
    {
        awakeSince = Time.Now;
        fluidDispenser.Enabled = false;
        cubeLoaderHinge.OnLowerLocked += CubeLoaderHingeClosed;
        coffeeCubeAttachPoint.OnChildAttached += CubeLoaded;
    }

    protected override void OnDisabled()
    {
        cubeLoaderHinge.OnLowerLocked -= CubeLoaderHingeClosed;
        coffeeCubeAttachPoint.OnChildAttached -= CubeLoaded;
    }

    /// <summary>It also slips in under the shut lid, which then needn't be moved.</summary>
    private void CubeLoaded(AttachPoint point, Attachment attachment)
    {
        if (Time.Now > awakeSince + SettlingSeconds) Start(BrewIfShut());
    }

    private IEnumerator BrewIfShut()
    {
        yield return Wait.Seconds(BeforeBrewing);
        if (brewing is { IsRunning: true }) yield return brewing; // one cup at a time
        if (cubeLoaderHinge.NormalizedAxisValue == 0f && !cubeLoaderHinge.IsHeld) CubeLoaderHingeClosed(cubeLoaderHinge, isInitial: false);
    }

    private void CubeLoaderHingeClosed(GrabbableHinge lid, bool isInitial)
    {
        if (isInitial || !coffeeCubeAttachPoint.HasChildren) return;

        var loaded = coffeeCubeAttachPoint.FirstAttachedItem;
        if (loaded.TryGet(out CoffeeCubeController cube)) brewing = Start(DispenseCoffeeRoutine(cube.FluidToEmit, cube.CoffeeColor));
        else brewing = Start(DispenseCoffeeRoutine(null, loaded.WorldItem.OverallColor));
    }

    /// <param name="fluid">None for what the machine makes anyway.</param>
    private IEnumerator DispenseCoffeeRoutine(WorldItemData fluid, Color color)
    {
        if (color.a == 0f)
        {
            Log.Warning("Coffee color was set to something invisible, changing the alpha value to 1f");
            color.a = 1f;
        }
        var usualFluid = fluidDispenser.FluidToDispense;
        var sound = AudioManager.Instance.PlayLooping(dispensingSound, Transform, SoundVolume, SoundPitch);
        try
        {
            fluidDispenser.SetFluidColorOverride(color);
            if (fluid != null) fluidDispenser.SetFluidToDispense(fluid);
            cubeLoaderHinge.Grabbable.Enabled = false;
            yield return Wait.Seconds(delayBeforeDispense);

            coffeeCubeAttachPoint.DestroyChildren(playEffects: false); // whoever leaves before that finds it again
            yield return fluidDispenser.PourFor(dispenseDuration);
        }
        finally
        {
            if (sound) sound.Stop();
            if (cubeLoaderHinge) cubeLoaderHinge.Grabbable.Enabled = true;
            if (fluidDispenser) fluidDispenser.SetFluidToDispense(usualFluid);
        }
    }
}
