using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>A press that squeezes all water out of what lies on its tray: what is left is a packet.</summary>
public class FoodDehydrator : Component
{
    /// <summary>It presses at its lower end, and rests at its upper one.</summary>
    [Authored] private GrabbableSlider slider;
    [Authored] private AttachPoint foodAttach;
    [Authored] private OneShotEffect dehydrate1FX;
    [Authored] private DehydratedFoodItem dehydratedFoodPrefab, dehydratedNotFoodPrefab;

    /// <summary>What lies here may lean on the press, and must notice when it moves.</summary>
    [Authored] private BaseCollectionZone wakeupZone;

    // At rest it is a single thing to draw.
    [Authored] private Renderer[] individualMeshes = [];
    [Authored] private SceneObject combinedMeshContainer;

    protected override void OnEnabled()
    {
        slider.OnLowerLocked += Slider_OnLowerLocked;
        slider.OnUpperLocked += Slider_OnUpperLocked;
        slider.OnUpperUnlocked += Slider_OnUpperUnlocked;
        slider.OnAxisValueChanged += Slider_OnAxisValueChanged;
        ShowAtRest(slider.IsUpperLocked);
    }

    protected override void OnDisabled()
    {
        slider.OnLowerLocked -= Slider_OnLowerLocked;
        slider.OnUpperLocked -= Slider_OnUpperLocked;
        slider.OnUpperUnlocked -= Slider_OnUpperUnlocked;
        slider.OnAxisValueChanged -= Slider_OnAxisValueChanged;
    }

    private void Slider_OnUpperLocked(GrabbableSlider press, bool isInitial) => ShowAtRest(true);
    private void Slider_OnUpperUnlocked(GrabbableSlider press) => ShowAtRest(false);

    private void ShowAtRest(bool isAtRest)
    {
        if (combinedMeshContainer == null) return;

        combinedMeshContainer.SetActive(isAtRest);
        foreach (var part in individualMeshes) part.Enabled = !isAtRest;
    }

    private void Slider_OnAxisValueChanged(LimitedIndirectGrabbableController press)
    {
        if (wakeupZone == null) return;

        foreach (var entry in wakeupZone.ActivePhysicsItemsTriggerInfo)
            if (entry.PhysicsItem.HasRigidbody) entry.PhysicsItem.PrimaryRigidbody.Wake();
    }

    private void Slider_OnLowerLocked(GrabbableSlider press, bool isInitial)
    {
        if (isInitial || foodAttach.FirstAttachedItem is not { } food) return; // what lies there in a saved game has been pressed

        if (food.WorldItem.GetPropertyItem<DehydratedFoodItem>() == null)
        {
            food.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            var template = food.WorldItem.GetPropertyItem<EdibleItem>() != null ? dehydratedFoodPrefab : dehydratedNotFoodPrefab;
            var packet = SpawnUtils.SpawnFromTemplate(template, food.Transform.Position, food.Transform.Rotation, this.GetTransientSceneRoot());
            packet.PackFood(food.WorldItem);
            packet.Get<AttachItem>().ForceAttachTo(foodAttach, playEffects: false, mute: true);
        }
        if (dehydrate1FX != null) OneShotEffectManager.Instance?.PlayEffect(dehydrate1FX, foodAttach.Transform.Position);
    }
}
