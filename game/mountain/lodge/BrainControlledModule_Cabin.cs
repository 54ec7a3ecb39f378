/*
 * Thaws the lodge in one routine, which UnfreezeCabin starts at the wish of a brain effect.
 * OnStarted first holds the barista parts disabled and lets the machine overlap the ice around it.
 * Unfreeze then lowers the snow and flattens the ice frame by frame, and its finally block hides
 * both, enables the parts and completes the effect. The frozen flag and the routine handle see to
 * it that this happens once.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Thaws the frozen lodge once a brain finds that it is warm: heaps of snow sink away, ice melts flat, and the machine inside it works.</summary>
public class BrainControlledModule_Cabin : BrainControlledModule
{
    [Authored] private float unfreezeTimer = 4f; // seconds

    /// <summary>Metres.</summary>
    [Authored] private float snowPieceMeltOffset = 2f;
    [Authored] private Transform[] snowPieces = [], iceBlockRoots = [];
    [Authored] private Transform baristaMachine;
    [Authored] private Component[] baristaComponentsToDisableUntilWarmed = [];
    [Authored] private SkiLodgeFreezer LodgeFreezer;

    private Routine unfreezeCabinRoutine;
    private bool frozen = true;

    protected override void OnStarted()
    {
        foreach (var part in baristaComponentsToDisableUntilWarmed) part.Enabled = !frozen;
        // It stands in the ice.
        var ice = iceBlockRoots.SelectMany(static r => r.AllBelow<Collider>(includeInactive: true)).ToArray();
        foreach (var own in baristaMachine.AllBelow<Collider>(includeInactive: true))
            foreach (var other in ice) PhysicsSafe.IgnoreCollision(own, other);
    }

    /// <summary>Completes when all is thawed, also if that was long ago.</summary>
    public void UnfreezeCabin(BrainEffectInstance effect, bool instant)
    {
        // Only the call that starts the thaw hands its effect to the routine. Any other effect,
        // during the thaw or after it, is completed here at once.
        if (!frozen || unfreezeCabinRoutine != null) Complete(effect);
        else unfreezeCabinRoutine = Start(Unfreeze(effect, instant));
    }

    private IEnumerator Unfreeze(BrainEffectInstance effect, bool instant)
    {
        LodgeFreezer.Frozen = false;
        if (instant) LodgeFreezer.IceAmount = 0f;
        foreach (var collider in iceBlockRoots.SelectMany(static r => r.AllBelow<Collider>())) collider.Enabled = false;
        var snow = Array.ConvertAll(snowPieces, static s => s.Position);
        var ice = Array.ConvertAll(iceBlockRoots, static i => i.LocalScale);
        try
        {
            // An instant thaw starts at the full time, which still passes the test, so a single
            // step sets done to 1.
            for (float timer = instant ? unfreezeTimer : 0f; timer <= unfreezeTimer;)
            {
                timer += Time.Delta;
                float done = Maths.Clamp01(timer / unfreezeTimer);
                // Works from the stored starting places, not the current ones, so steps do not add
                // up: halfway, at 2 seconds, the snow is 1 metre down and ice of height 1 is at
                // 0.5.
                for (int i = 0; i < snow.Length; i++) snowPieces[i].Position = snow[i] + (done * snowPieceMeltOffset * Vector3.Down);
                for (int i = 0; i < ice.Length; i++) iceBlockRoots[i].LocalScale = Vector3.Lerp(ice[i], new Vector3(1f, 0f, 1f), done);
                yield return null;
            }
        }
        finally
        {
            // Whoever left meanwhile finds it warm.
            (unfreezeCabinRoutine, frozen) = (null, false);
            // Pieces that have been destroyed by now are skipped.
            foreach (var melted in (Transform[])[.. snowPieces, .. iceBlockRoots])
                if (melted) melted.SceneObject.SetActive(false);
            foreach (var part in baristaComponentsToDisableUntilWarmed)
                if (part) part.Enabled = true;
            Complete(effect);
        }
    }
}
