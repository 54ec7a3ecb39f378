using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>A bell that calls only when it is struck several times in a row, by somebody who stands in the right place.</summary>
public class BellDinger : Component
{
    /// <summary>What makes it ring. So do the same parts of another thing of the kind: the guest may have lost the first one.</summary>
    [Authored] private List<Collider> listenColliders = [];
    [Authored] private float minDingForce = 1f;
    [Authored] private int minNumDings = 2;

    /// <summary>The longest pause within one ringing.</summary>
    [Authored] private float minTimeBetweenDings = 1f;
    [Authored] private TeleportZoneData requiredZoneData;
    [Authored] private Body bellHandle;
    [Authored] private SoundClip dingClip;

    private int numDings;
    private float lastDingTime = float.NegativeInfinity;
    private Quaternion bellInitLocalRot;
    private List<(WorldItemData, string)> strikers;

    public event Action OnBellDinged = delegate { };

    protected override void OnCreated()
    {
        bellInitLocalRot = bellHandle.Transform.LocalRotation;
        strikers = listenColliders.ConvertAll(WhatIs);
    }

    public void ResetHandle()
    {
        bellHandle.Halt();
        bellHandle.Transform.LocalRotation = bellInitLocalRot;
    }

    private static (WorldItemData, string) WhatIs(Collider part) => (part.GetAbove<WorldItem>(includeInactive: true)?.Data, part.Name);

    protected override void OnContactBegan(Contact contact)
    {
        if (TeleportManager.Instance.CurrentZoneData != requiredZoneData
            || !strikers.Contains(WhatIs(contact.Other))
            || contact.RelativeVelocity.Length <= minDingForce)
        {
            return;
        }

        // The first stroke only sets it swinging.
        if (Time.Now - lastDingTime > minTimeBetweenDings) numDings = 0;
        else if (dingClip != null) this.PlayHere(dingClip, SharedRandom.Range(0.8f, 1f), SharedRandom.Range(0.9f, 1.1f));
        numDings++;
        if (numDings == minNumDings) OnBellDinged();
        lastDingTime = Time.Now;
    }
}
