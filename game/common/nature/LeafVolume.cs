/*
 * Answers a fast body that enters or leaves the trigger with an effect and a short shake of the
 * leaves. Both trigger callbacks go through Hit, which drops slow or too frequent contacts and
 * then calls StartShake. That runs ShakeAsync, which shows the moving leaves and gives their
 * renderers new wind values each frame, until EndShake puts everything back. The swings start from
 * the wind that SetupMaterial has read, at the start or once the loader delivers the material.
 */
using System.Collections;
using AddressableHandler;
using QuillfenVR;

/// <summary>A bush or a tree's crown: it rustles and shakes when something flies into it, and again when that flies out.</summary>
/// <remarks>Its leaves are there twice: still ones, and others that are shown only while they shake.</remarks>
public class LeafVolume : Component
{
    private const float SecondsBetweenEntries = 0.05f, SecondsBetweenExits = 0.1f;

    /// <summary>Metres a second.</summary>
    private const float SlowestHit = 2f;

    /// <summary>
    /// The timer runs from 0.1 to 0.4, so a shake takes about 0.3 s and begins at half strength.
    /// </summary>
    private const float ShakeStart = 0.1f, ShakePeak = 0.2f, ShakeEnd = 0.4f, ShakeSpeed = 30f, ShakeAngle = 20f;

    private static readonly PropertyName WindStrengthID = "_WindStrength", WindDirectionID = "_WindDirection";

    [Authored] private SceneObject shakeRoot, nonShakeRoot;
    [Authored] private OneShotEffect hitEffect;
    [Authored] private MeshRenderer[] shakeRenderers = [];

    /// <summary>Loads a material that comes later.</summary>
    [Authored] private AddressableLoader_Material addressableLoader;
    [Authored] private float additionalShakeWindPower;

    private readonly PropertyBlock propertyBlock = new();
    private Collider volumeCollider;
    private float originalWindPower;
    private Vector3 originalWindDirection;
    private Routine shakeRoutine;
    /// <summary>
    /// Infinitely long ago, so that the first contact is never too soon.
    /// </summary>
    private float lastEnterTime = float.NegativeInfinity, lastExitTime = float.NegativeInfinity;

    protected override void OnStarted()
    {
        volumeCollider = Get<Collider>();
        if (shakeRenderers is [var first, ..])
        {
            if (first.SharedMaterial is { } material) SetupMaterial(material);
            else if (addressableLoader) addressableLoader.AssetLoaded += SetupMaterial;
        }
        ShowShaking(false);
    }

    protected override void OnDisabled()
    {
        // A stopped routine doesn't reach its own EndShake, so without this the shaking leaves
        // would still be shown after enabling again.
        if (shakeRoutine is { IsRunning: true }) EndShake();
        Stop(shakeRoutine);
    }

    /// <summary>Reads the wind that always blows there.</summary>
    public void SetupMaterial(Material material)
    {
        if (material.Has(WindStrengthID)) originalWindPower = material.GetFloat(WindStrengthID);
        if (material.Has(WindDirectionID) && material.GetVector(WindDirectionID) is var wind) originalWindDirection = new(wind.x, wind.y, wind.z);
    }

    private void ShowShaking(bool isShaking)
    {
        if (shakeRoot) shakeRoot.SetActive(isShaking);
        if (nonShakeRoot) nonShakeRoot.SetActive(!isShaking);
    }

    protected override void OnTriggerEntered(Collider other) => Hit(other, 1f, SecondsBetweenEntries, ref lastEnterTime);
    protected override void OnTriggerLeft(Collider other) => Hit(other, -1f, SecondsBetweenExits, ref lastExitTime);

    /// <summary>
    /// Entries and exits each pass their own clock by reference, so an entry doesn't hold back the
    /// exit that follows it.
    /// </summary>
    private void Hit(Collider other, float side, float secondsBetween, ref float lastTime)
    {
        if (!IsActive
            || !volumeCollider
            || Time.Now - lastTime <= secondsBetween
            || other.Body is not { } body
            || body.Velocity.Length <= SlowestHit)
        {
            return;
        }

        // Set only for contacts that count; ignored ones don't prolong the wait.
        lastTime = Time.Now;
        if (hitEffect && OneShotEffectManager.Instance)
            OneShotEffectManager.Instance.PlayEffect(hitEffect, volumeCollider.ClosestPoint(other.Transform.Position), Quaternion.FromTo(Transform.Up, body.Velocity * side));
        StartShake();
    }

    public void StartShake()
    {
        if (shakeRenderers.Length == 0) return;

        // A new hit starts the shake over. The old routine needs no EndShake, as the new one shows
        // the same leaves and overwrites the same values.
        Stop(shakeRoutine);
        shakeRoutine = Start(ShakeAsync());
    }

    private IEnumerator ShakeAsync()
    {
        ShowShaking(true);
        // Turning the wind about the player's line of sight makes it swing across the view.
        var look = Rig ? Rig.HMDCamera.Transform.Forward : Vector3.Forward;
        var there = Quaternion.AngleAxis(ShakeAngle, look) * originalWindDirection;
        var back = Quaternion.AngleAxis(-ShakeAngle, look) * originalWindDirection;
        for (float timer = ShakeStart; timer < ShakeEnd; timer += Time.Delta)
        {
            // The envelope is 0.5 at 0.1, 1 at 0.2 and back to 0 at 0.4, where the leaves meet
            // their usual wind without a jump.
            float swing = MathF.Sin(ShakeSpeed * Time.Now), envelope = 1f - (MathF.Abs(timer - ShakePeak) / ShakePeak);
            // At full envelope, with a usual power of 2 and 3 added, it moves between 4 (swing 1)
            // and 6 (swing -1).
            float power = originalWindPower + (envelope * (additionalShakeWindPower - (swing * originalWindPower * 0.5f)));
            var way = Vector3.Lerp(originalWindDirection, Vector3.Lerp(there, back, (swing + 1f) * 0.5f), envelope);
            propertyBlock.SetFloat(WindStrengthID, power);
            propertyBlock.SetVector(WindDirectionID, new(way.x, way.y, way.z, 0f));
            Wear(propertyBlock);
            yield return null;
        }
        EndShake();
    }

    private void EndShake()
    {
        propertyBlock.Clear();
        // Takes the overrides off, so that the material's own wind applies again.
        Wear(null);
        ShowShaking(false);
    }

    private void Wear(PropertyBlock values)
    {
        foreach (var renderer in shakeRenderers)
            if (renderer && renderer.Enabled) renderer.SetPropertyBlock(values);
    }
}
