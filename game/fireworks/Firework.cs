using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>A rocket. It flies where its nose points, and bursts in the shape that its ring is set to.</summary>
public class Firework : ExplosiveObject
{
    // Before that it may still bounce off the table.
    private const float SafeTime = 1f, HardBlowSquared = 0.1f;

    /// <summary>It fills about the same part of the view, in the sky and on the table.</summary>
    private const float SizeAtOneMetre = 0.16f, SmallestBurst = 0.3f, LargestBurst = 3f;

    [Authored] private ColorableItem colorableItem;
    [Authored] private GrabbableHinge shapeSelector;

    /// <summary>For the first place of the ring, and for any other.</summary>
    [Authored] private SceneObject[] shapeExplosionPrefabs = [];
    [Authored] private SceneObject blastOffEffect, sparksPFX;
    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip litClip;

    /// <summary>Newtons for each kilogram.</summary>
    [Authored] private float flyingAroundForce = 20f;

    public void Setup(Color defaultColor) => colorableItem.SetDefaultColor(defaultColor);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        shapeSelector.OnSnapIndexSelected += ShapeSelector_OnSnapIndexSelected;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        shapeSelector.OnSnapIndexSelected -= ShapeSelector_OnSnapIndexSelected;
    }

    private void ShapeSelector_OnSnapIndexSelected(GrabbableHinge ring, int index) => explosionPrefab = shapeExplosionPrefabs[index == 0 ? 0 : 1];

    protected override void OnStateChange(ExplosiveState newState)
    {
        switch (newState)
        {
            case ExplosiveState.Unlit:
                if (ReactionTimer > 0f) Grabbable.PhysicsItem.SetUseGravity(true); // it fell into the water
                ReactionTimer = 0f;
                blastOffEffect.SetActive(false);
                sparksPFX.SetActive(false);
                anim.Stop();
                break;
            case ExplosiveState.Lit:
                sparksPFX.SetActive(true);
                anim.PlayForwards(litClip);
                break;
            case ExplosiveState.Reacting:
                sparksPFX.SetActive(false);
                blastOffEffect.SetActive(true);
                Grabbable.PhysicsItem.SetUseGravity(false);
                if (Grabbable.PhysicsItem.HasRigidbody) Grabbable.Rigidbody.AddTorque(new Vector3(0f, SharedRandom.Range(-2, 2), SharedRandom.Range(-2, 2)) * Time.UsualStep, ForceKind.Impulse);
                break;
        }
    }

    protected override void ReactionTick(float progress)
    {
        if (Grabbable.PhysicsItem.HasRigidbody) Grabbable.Rigidbody.AddForce(Transform.Up * flyingAroundForce, ForceKind.Acceleration);
    }

    protected override void OnContactBegan(Contact contact)
    {
        if (State == ExplosiveState.Reacting && ReactionTimer > SafeTime && contact.RelativeVelocity.LengthSquared > HardBlowSquared) ExplodeImmediately();
    }

    /// <summary>Its face turns to the player.</summary>
    protected override void SpawnExplosion()
    {
        if (explosionPrefab == null) return;

        var away = Transform.Position - Rig.CameraTransform.Position;
        var upright = Quaternion.LookRotation(Vector3.ProjectOnPlane(Vector3.Up, away), away);
        var burst = SpawnUtils.SpawnFromTemplate(explosionPrefab, Transform.Position, upright, this.GetTransientSceneRoot());
        burst.Transform.LocalScale = Vector3.One * Math.Clamp(away.Length * SizeAtOneMetre, SmallestBurst, LargestBurst);
        foreach (var sparks in burst.AllBelow<ParticleSystem>()) sparks.Color = colorableItem.CurrentColor;
    }
}

/// <summary>Gives copies their colour.</summary>
public class FireworkPrefabIniter : ComponentTemplateIniter<Firework>
{
    [Authored] private Color defaultColor = Color.White;

    protected override void Init(Firework copy) => copy.Setup(defaultColor);
}
