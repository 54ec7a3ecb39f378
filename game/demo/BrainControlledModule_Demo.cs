/*
 * Gives the guest's avatar a random look and ends the demo when a brain asks. Dressing is a
 * routine that checks each frame until both the avatar and the wardrobe component are there. In a
 * demo it starts by itself and passes null, as no brain waits for it; a brain's own request passes
 * its effect, which stays open until the look has been applied. EndDemo completes its effect in
 * the same call that starts the scene change or quits.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;

/// <summary>Dresses the guest of a demo, and lets a brain end it.</summary>
public class BrainControlledModule_Demo : BrainControlledModule
{
    private const float FadeOutSeconds = 1f, FadeInSeconds = 0.5f;

    /// <summary>Who has the looks to try on.</summary>
    [Authored] private UniqueObjectData wardrobe;

    /// <summary>
    /// Looked up anew at each use, so DressGuest can keep asking until a wardrobe has turned up.
    /// </summary>
    private BrainControlledModule_Player Wardrobe => UniqueObjectManager.Instance.GetComponentByUniqueObjectData<BrainControlledModule_Player>(wardrobe);
    private static bool IsGuestThere => Rig is { Head.Avatar: { } avatar } && avatar;

    protected override void OnStarted()
    {
        if (ProgressionManager.IsDemo) Start(DressGuest(null));
    }

    /// <summary>For whoever runs the demo.</summary>
    protected override void OnFrame()
    {
        if (Input.Keys[Key.K].WentDown && IsGuestThere) Wardrobe.ApplyRandomAvatarCustomizationData(null);
    }

    public void WaitForDemoReady(BrainEffectInstance requestingEffect) => Start(DressGuest(requestingEffect));

    public void EndDemo(BrainEffectInstance requestingEffect)
    {
        if (FenPlatformManager.CurrentPlatform == PlatformType.PSVR)
            MultiSceneController.Instance.DoSceneGroupTransition(
                Scenes.BLANK, FadeOutSeconds, FadeInSeconds, allowCombinedLoads: false, cleanUpExistingScenes: true, allowHeldItemsToBeKept: false);
        else World.Current.Quit();
        Complete(requestingEffect);
    }

    private IEnumerator DressGuest(BrainEffectInstance effect)
    {
        while (!IsGuestThere || Wardrobe == null) yield return null;

        Wardrobe.ApplyRandomAvatarCustomizationData(null);
        Complete(effect);
    }
}
