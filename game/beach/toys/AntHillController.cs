/*
 * Sends out ants for food that enters the zone. PickUpItem starts a Fetch routine for the item,
 * which spawns ants inside the hill, walks them along the path to its door (WalkOut), gathers them
 * into a formation that crosses the ground to the food and back (Walk), and returns them in a row
 * (WalkIn) to where the food is eaten (Consume). itemsAntsAreAlreadyGetting holds the items whose
 * Fetch is running. At its end Fetch removes its ants and asks again for food that is still in the
 * zone.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Food that lies near it is fetched by three ants, even out of a hand.</summary>
public class AntHillController : Component
{
    private const int Ants = 3;

    /// <summary>Metres. What is lifted higher is given up.</summary>
    private const float IsThere = 0.05f, ReachInHeight = 0.1f;

    [Authored] private EdibleItemCollectionZone edibleCollectionZone;
    [Authored] private SceneObject antPrefab;
    [Authored] private AntCollectionController antCollectionPrefab;

    /// <summary>The way from inside the hill to its door.</summary>
    [Authored] private SplinePath antSplinePath;

    /// <summary>Metres a second in the open, and paths a second on the path.</summary>
    [Authored] private float speed = 1f;

    /// <summary>How far they keep from each other, as a share of the path.</summary>
    [Authored] private float distanceBetweenAnts = 0.05f;

    /// <summary>Where the first ant carries the food when they walk in a row.</summary>
    [Authored] private Vector3 localAntFoodPosition;
    [Authored] private float timeToMoveFoodToAnt = 0.5f;
    [Authored] private ParticleSystem eatParticles;
    [Authored] private SoundClip antEatClip;
    [Authored] private float antEatVolume = 1f, antEatPitch = 1f;

    private readonly List<EdibleItem> itemsAntsAreAlreadyGetting = [];
    private SplinePathOptimized path;

    protected override void OnStarted() => path = antSplinePath.GetOptimizedPath();
    protected override void OnEnabled() => edibleCollectionZone.OnPropertyItemEntered += PickUpItem;
    protected override void OnDisabled() => edibleCollectionZone.OnPropertyItemEntered -= PickUpItem;

    public void PickUpItem(EdibleItem food)
    {
        // The list works as a lock: an item that enters again during its Fetch doesn't get a
        // second team.
        if (food.NumOfBitesRemaining < 1 || itemsAntsAreAlreadyGetting.Contains(food)) return;

        itemsAntsAreAlreadyGetting.Add(food);
        Start(Fetch(food));
    }

    private IEnumerator Fetch(EdibleItem food)
    {
        var ants = new Transform[Ants];
        AntCollectionController formation = null;
        var retrieval = food.WorldItem.GetPropertyItem<ItemRetrievalSettings>() ?? food.SceneObject.Add<ItemRetrievalSettings>();
        // Read before the setting is switched off below, as the clean-up gives the food this value
        // back.
        bool comesHome = ItemRetrievalSettings.ShouldRetrieveWhenDropped(food.WorldItem);
        retrieval.SetRetrievedWhenDroppedSetting(false);
        try
        {
            yield return null; // the path is known from the first frame on
            for (int i = 0; i < Ants; i++) ants[i] = antPrefab.Copy(path.GetPoint(i * distanceBetweenAnts), Quaternion.Identity, Transform).Transform;
            yield return WalkOut(ants);

            formation = antCollectionPrefab.Copy(ants[1].Position, ants[1].Rotation, Transform);
            Start(formation.AssignAntsToCollection(ants));
            while (IsWithinReach(food, formation) && !Walk(formation.Transform, food.Transform.Position)) yield return null;
            // The loop above ends on arrival or when the food is out of reach, so reach is asked
            // again. Either way the formation walks home, perhaps with nothing.
            if (IsWithinReach(food, formation)) formation.AssimilateAndAttachFood(food.WorldItem);

            while (!Walk(formation.Transform, path.GetPoint(1f))) yield return null;
            yield return WalkIn(ants, formation);
            if (food && formation.Carries(food.WorldItem)) yield return Consume(food);
        }
        finally
        {
            if (food)
            {
                // Food still carried comes off before the formation is destroyed below. There is
                // no formation if the routine ended before it was made.
                if (formation && formation.Carries(food.WorldItem))
                {
                    food.WorldItem.GetPropertyItem<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                    food.WorldItem.PutIntoWorld();
                }
                retrieval.SetRetrievedWhenDroppedSetting(comesHome);
            }
            // Must come before the PickUpItem at the end, which would otherwise turn the food away
            // as already being fetched.
            itemsAntsAreAlreadyGetting.Remove(food);
            if (formation) Destroy(formation.SceneObject);
            foreach (var ant in ants)
                if (ant) Destroy(ant.SceneObject);
        }
        // What was too high for them may lie there by now.
        if (food && edibleCollectionZone.CollectionList.Contains(food)) PickUpItem(food);
    }

    /// <summary>
    /// Only height counts, not distance over the ground: with the formation at 0, food at 0.08 is
    /// within reach and food at 0.15 isn't.
    /// </summary>
    private static bool IsWithinReach(EdibleItem food, AntCollectionController formation) =>
        food && !food.IsFullyConsumed && MathF.Abs(food.Transform.Position.y - formation.Transform.Position.y) <= ReachInHeight;

    /// <summary>One step across the ground. True when they are there.</summary>
    private bool Walk(Transform formation, Vector3 target)
    {
        var way = target - formation.Position;
        way.y = 0f;
        if (way.Length <= IsThere) return true;

        formation.Rotation = Quaternion.LookRotation(way.Normalized);
        // Never farther than what is left: with 0.06 m to go and a step of 0.1 m, it moves 0.06 m.
        formation.Position += way.Normalized * MathF.Min(speed * Time.Delta, way.Length);
        return false;
    }

    private IEnumerator WalkOut(Transform[] ants)
    {
        // Stops when the foremost ant, the last in the array, is at the door: with 0.05 between
        // them t runs to about 0.9, which puts ants[2] at 1.
        for (float t = 0f; t <= 1f - ((Ants - 1) * distanceBetweenAnts); t += speed * Time.Delta)
        {
            for (int i = 0; i < Ants; i++) Place(ants[i], path.GetPoint(t + (i * distanceBetweenAnts)), path.GetForward(t + (i * distanceBetweenAnts)));
            yield return null;
        }
    }

    /// <summary>In a row again, the first one with the load.</summary>
    private IEnumerator WalkIn(Transform[] ants, AntCollectionController formation)
    {
        var from = new Vector3[Ants];
        for (int i = 0; i < Ants; i++)
        {
            ants[i].SetParent(Transform);
            from[i] = ants[i].Position;
        }
        // The ants must have left the formation before it can hang on one of them; the other order
        // would make it a child of its own child.
        formation.Transform.SetParent(ants[0]);
        var load = formation.Transform.LocalPosition;

        float passed = 0f;
        for (float t = 1f; t >= 0f; t -= speed * Time.Delta)
        {
            for (int i = 0; i < Ants; i++)
            {
                // ants[0] with the load walks last, as the others are deeper in by their distance.
                // At t = 0.05 ants[2] would be at -0.05, so it waits at 0.
                float along = MathF.Max(t - (i * distanceBetweenAnts), 0f);
                // Blends from where the ant stood in the formation onto the path: at t = 1 it is
                // still there, at 0.75 halfway, at 0.5 on the path.
                Place(ants[i], Vector3.Lerp(path.GetPoint(along), from[i], (t - 0.5f) * 2f), -path.GetForward(along));
            }
            passed += Time.Delta;
            formation.Transform.LocalPosition = Vector3.Lerp(load, localAntFoodPosition, passed / timeToMoveFoodToAnt);
            yield return null;
        }
    }

    private static void Place(Transform ant, Vector3 position, Vector3 forward)
    {
        ant.Position = position;
        if (forward != Vector3.Zero) ant.Rotation = Quaternion.LookRotation(forward);
    }

    private IEnumerator Consume(EdibleItem food)
    {
        AudioManager.Instance.Play(antEatClip, food.Transform, antEatVolume, antEatPitch);
        eatParticles.Color = food.WorldItem.OverallColor;
        eatParticles.Play();
        var scale = food.Transform.LocalScale;
        try
        {
            // Shrinks for as long as the clip lasts: with a clip of 2 s, the food has 75% of its
            // size after half a second.
            for (float t = 0f; t < 1f && food; t += Time.Delta / antEatClip.Length)
            {
                food.Transform.LocalScale = scale * (1f - t);
                yield return null;
            }
        }
        finally
        {
            eatParticles.Stop();
            if (food) food.Transform.LocalScale = scale; // whoever left meanwhile finds it whole
        }
        if (food) Destroy(food.SceneObject);
    }
}
