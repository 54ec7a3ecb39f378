/*
 * Draws items into itself, shrinks and destroys them, and keeps the last colour for what it makes
 * of the next log. The intake zone starts one Shred routine for each accepted item; shreddingItems
 * lists those under way, so that none is taken twice and the motor stops after the last. Two
 * buttons step through the products, and a product comes out only if it is unlocked, which
 * shredding its blueprint does. If Shred ends before its item is destroyed, its finally block
 * frees the bodies and puts the item back into the world.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>One of the things that a log can become.</summary>
public class WoodChipperItem
{
    [Authored] private BaseTemplateSpawner Spawner;

    /// <summary>Whoever shreds this knows how it is made.</summary>
    [Authored] private WorldItemData BlueprintToUnlockItem;
    [Authored] private Sprite lockedIcon, unlockedIcon;
    [Authored] public bool isUnlocked;

    public Sprite Icon => isUnlocked ? unlockedIcon : lockedIcon;
    public WorldItemData Blueprint => BlueprintToUnlockItem;

    public SceneObject SpawnPrefab(Color color)
    {
        var made = Spawner.SpawnObject();
        // The spawner may give nothing, and then null is returned. What has no ColorableItem keeps
        // its own colour.
        if (made != null && made.TryGet(out ColorableItem colorable)) colorable.ChangeColor(color);
        return made;
    }
}

/// <summary>Eats whatever falls into it, and keeps the colour. Of a log it makes what its board shows, in the colour that it had before.</summary>
public class Woodchipper : Component
{
    private const float SHRED_DURATION = 1f, JitterTime = 0.02f, Jitter = 0.005f, JitterAngle = 10f, Shrinking = 0.4f;

    [Authored] private PickupableItemCollectionZone pickupableCollectionZone;
    [Authored] private BodyPartItemCollectionZone handDetectionZone;
    [Authored] private WorldItemData logItemData;

    /// <summary>Reaches in, and comes out again.</summary>
    [Authored] private WorldItemData grabberHook;
    [Authored] private WoodChipperItem[] woodChipperItems = [];

    /// <summary>What is eaten is drawn onto its x axis.</summary>
    [Authored] private Transform shredPosition;
    [Authored] private AudioSourceHelper shredderAudioSource;
    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip doorAnimationClip;

    /// <summary>Seconds between the door and what comes out of it.</summary>
    [Authored] private float spawnDelay = 0.5f;
    [Authored] private ParticleSystem chipperEntrancePFX, chipperExhaustPFX;
    [Authored] private PushableButton leftButton, rightButton;
    [Authored] private SpriteRenderer icon, colorIndicator;

    /// <summary>
    /// One object for both hands, so that what is removed is the same that was added.
    /// </summary>
    private readonly HapticInfoObject hapticObject = new(500f);
    private readonly List<WorldItem> shreddingItems = [];
    private int woodChipperItemIndex;
    /// <summary>
    /// White until something was eaten, and again after a new blueprint.
    /// </summary>
    private Color storedColor = Color.White;

    private WoodChipperItem Selected => woodChipperItems[woodChipperItemIndex];

    protected override void OnEnabled()
    {
        pickupableCollectionZone.OnPropertyItemEntered += Intake_OnPropertyItemEntered;
        handDetectionZone.OnHandEntered += Hands_OnHandEntered;
        handDetectionZone.OnHandExited += Hands_OnHandExited;
        leftButton.OnButtonPushed += LeftButton_OnButtonPushed;
        rightButton.OnButtonPushed += RightButton_OnButtonPushed;
        UpdateItemIndex(0);
    }

    protected override void OnDisabled()
    {
        pickupableCollectionZone.OnPropertyItemEntered -= Intake_OnPropertyItemEntered;
        handDetectionZone.OnHandEntered -= Hands_OnHandEntered;
        handDetectionZone.OnHandExited -= Hands_OnHandExited;
        leftButton.OnButtonPushed -= LeftButton_OnButtonPushed;
        rightButton.OnButtonPushed -= RightButton_OnButtonPushed;
        // The exit handler is gone by now, so a hand that is still inside would keep buzzing
        // without this.
        foreach (var hand in handDetectionZone.DetectedHandControllers) hand.InteractionHandController.HapticsController.RemoveHaptic(hapticObject);
        if (shredderAudioSource != null) shredderAudioSource.Stop();
    }

    // ---- what to make ----
    private void LeftButton_OnButtonPushed(PushableButton button) => Left();
    private void RightButton_OnButtonPushed(PushableButton button) => Right();
    public void Left() => UpdateItemIndex(-1);
    public void Right() => UpdateItemIndex(1);

    private void UpdateItemIndex(int step)
    {
        // Adding the length keeps a step to the left from going negative: with 4 products, 0 goes
        // to (0 - 1 + 4) % 4 = 3, and 3 goes right to 0. A step of 0 only draws the icon again.
        // There must be at least one product.
        woodChipperItemIndex = (woodChipperItemIndex + step + woodChipperItems.Length) % woodChipperItems.Length;
        icon.Sprite = Selected.Icon;
    }

    // ---- the intake ----
    private void Hands_OnHandEntered(BodyPartItem part) => part.HandController.InteractionHandController.HapticsController.AddNewHaptic(hapticObject);
    private void Hands_OnHandExited(BodyPartItem part) => part.HandController.InteractionHandController.HapticsController.RemoveHaptic(hapticObject);

    /// <summary>Snails and the guest's camera are spared.</summary>
    private void Intake_OnPropertyItemEntered(PickupableItem item)
    {
        var eaten = item.WorldItem;
        // An item may be reported again while it is being drawn in, so the list is asked as well.
        if (eaten.Data != grabberHook && !shreddingItems.Contains(eaten) && StowableItem.IsExpendable(eaten)) Start(Shred(eaten));
    }

    private IEnumerator Shred(WorldItem item)
    {
        shreddingItems.Add(item);
        // Only the bodies that move freely now are noted, so that the finally block does not free
        // one that was fixed before.
        var parts = Array.FindAll(item.AllBelow<Body>(), static b => !b.IsKinematic); // some have a lid or a wheel
        try
        {
            item.GrabbableItem.LeaveHand(applyReleaseForces: true);
            // Taken off before the item is destroyed, or they would go with it.
            LivingThingController.DetachLivingThingsInChildren(item.PickupableItem.PhysicsItem);
            item.GrabbableItem.Enabled = false;
            foreach (var body in parts) body.IsKinematic = true;
            if (!shredderAudioSource.IsPlaying) shredderAudioSource.Play();
            if (chipperEntrancePFX != null) chipperEntrancePFX.Play();
            yield return DrawIn(item);

            if (chipperExhaustPFX != null) chipperExhaustPFX.Play();
            // The item may have been destroyed by something else while it was drawn in.
            if (!item) yield break;

            bool isBlueprint = Unlock(item.Data);
            if (item.Data == logItemData)
            {
                if (anim != null) anim.Play(doorAnimationClip.Name);
                // Not destroyed yet: its colour is still to be read below, and the finally block
                // can bring it back if the wait is cut short.
                item.PutAside();
                yield return Wait.Seconds(spawnDelay);

                // The choice is read after the wait, so a button pushed meanwhile still counts.
                // storedColor is still that of the item before: a red ball and then a brown log
                // give a red product, and brown is kept for the next. If the product is locked the
                // log is used up for nothing.
                if (Selected.isUnlocked) Selected.SpawnPrefab(storedColor);
            }
            if (!item) yield break;

            colorIndicator.Color = storedColor = isBlueprint ? Color.White : item.OverallColor;
            Destroy(item.SceneObject);
        }
        finally
        {
            // Who goes away before it is eaten finds it again.
            shreddingItems.Remove(item);
            // Skipped for an item that was eaten, which is already doomed by then.
            if (item && !item.SceneObject.IsDoomed)
            {
                foreach (var body in parts)
                    if (body) body.IsKinematic = false;
                item.PutIntoWorld();
            }
            // Others may still be on their way in, and they need the sound.
            if (shreddingItems.Count == 0) shredderAudioSource.Stop();
        }
    }

    private IEnumerator DrawIn(WorldItem item)
    {
        var start = shredPosition.ToLocalPoint(item.Transform.Position);
        // Keeps x and loses y and z, so the item goes straight to the axis: from (0.3, 0.4, 0.2)
        // it is at (0.3, 0.2, 0.1) halfway.
        var target = new Vector3(start.x, 0f, 0f);
        float untilJitter = 0f;
        for (float time = 0f; time < SHRED_DURATION && item; time += Time.Delta)
        {
            // Moves in little jerks instead of every frame. With frames of 0.01 seconds, one that
            // moves is followed by two that only count down.
            if (untilJitter <= 0f)
            {
                float way = time / SHRED_DURATION;
                // The shake is added to a freshly computed point and does not build up, while the
                // rotation below does.
                item.Transform.Position = shredPosition.ToWorldPoint(Vector3.Lerp(start, target, way)) + RandomIn(Jitter);
                item.Transform.LocalScale = Vector3.One * (1f - (Shrinking * way));
                item.Transform.Rotate(RandomIn(JitterAngle));
                untilJitter = JitterTime;
            }
            else untilJitter -= Time.Delta;
            yield return null;
        }
    }

    private static Vector3 RandomIn(float most) => new(SharedRandom.Range(-most, most), SharedRandom.Range(-most, most), SharedRandom.Range(-most, most));

    /// <summary>True for a blueprint that was still news.</summary>
    private bool Unlock(WorldItemData kind)
    {
        bool isNews = false;
        foreach (var product in woodChipperItems)
        {
            // What is known already is passed over, so shredding the same blueprint again returns
            // false and its own colour is kept.
            if (product.isUnlocked || product.Blueprint != kind) continue;

            isNews = product.isUnlocked = true;
            // The product on show may be the one just unlocked, and its icon has to change.
            UpdateItemIndex(0);
        }
        return isNews;
    }
}
