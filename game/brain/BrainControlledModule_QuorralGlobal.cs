/*
 * Spawns the wristband from its template and attaches it to the first of the player's hands that
 * has a WristbandUser.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains put the wristband on the player's arm.</summary>
[BrainModuleSettings(PreviewPrefix = "")]
public class BrainControlledModule_QuorralGlobal : BrainControlledModule
{
    [Authored] private UniqueObjectData wristbandUniqueObjectData;
    [Authored] private WristbandController wristbandPrefab;

    /// <summary>There is only one, wherever it is.</summary>
    public void SpawnWristbandOnPlayer(BrainEffectInstance requestingEffect)
    {
        var hands = Rig.Hands;
        // If the wristband already exists or no hand has a WristbandUser, nothing is spawned, and
        // the effect completes all the same.
        if (!UniqueObjectManager.Instance.UniqueObjectExists(wristbandUniqueObjectData)
            && hands.Select(static h => h.Get<WristbandUser>()).FirstOrDefault(static u => u != null) is { } user)
        {
            user.AttachExistingWristband(SpawnUtils.SpawnFromTemplate(wristbandPrefab, user.Position, Quaternion.Identity));
        }
        Complete(requestingEffect);
    }
}
