/*
 * Runs one meal at a time: food that enters starts EatFoodAsync, which shows the eel, lets it
 * follow the food for biteTime, bites, destroys the food and hides the eel again. The reward runs
 * in a routine of its own, since it outlasts the meal. eatRoutine marks a meal in progress, and
 * isDigesting a reward still to come.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Where an eel lives that eats whatever comes by. For its favourite food it gives something back, unless there is one already.</summary>
public class EelFeedZone : Component
{
    private const float Reach = 2.6f, Pull = 3.6f; // metres, and newtons a metre
    private const float SecondsToDigest = 2.5f;

    [Authored] private EdibleItemCollectionZone edibleZone;
    [Authored] private WorldItemData desiredFoodData;
    [Authored] private BaseTemplateSpawner eelSpawner;

    /// <summary>Seconds that it looks at the food.</summary>
    [Authored] private float biteTime = 1f;
    [Authored] private bool giveReward;
    [Authored] private SceneObject rewardPrefab;
    [Authored] private float rewardSpeed = 8f;

    /// <summary>The reward flies upwards from here.</summary>
    [Authored] private Transform rewardSource;
    [Authored] private Transform IdealFoodPos;

    private EelCreatureController eelController;
    private Routine eatRoutine;
    private bool isDigesting;

    protected override void OnCreated()
    {
        // The spawner must have spawned its eel before this runs; nothing here makes it do so.
        eelController = eelSpawner.LastSpawnedObject.Get<EelCreatureController>();
        eelController.SceneObject.SetActive(false);
    }

    protected override void OnEnabled() => edibleZone.OnPropertyItemEntered += FoodCame;

    protected override void OnDisabled()
    {
        edibleZone.OnPropertyItemEntered -= FoodCame;
        // A meal cut short never reaches its own reset, and a leftover routine would make FoodCame
        // refuse all later food.
        eatRoutine = null;
        eelController.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Food that enters during a meal starts nothing and isn't queued.
    /// </summary>
    private void FoodCame(EdibleItem food) => eatRoutine ??= Start(EatFoodAsync(food));

    private IEnumerator EatFoodAsync(EdibleItem food)
    {
        yield return null;
        eelController.SceneObject.SetActive(true);
        yield return Wait.Over(biteTime, _ =>
        {
            // The food may be destroyed while the eel looks at it, so it is tested each time, and
            // once more after the bite.
            if (food) Follow(food);
        });
        eelController.Bite();
        yield return Wait.Seconds(0.1f);
        if (food)
        {
            // IsThere can't tell of a reward that hasn't spawned yet; isDigesting covers that gap.
            // The next bite can follow after 1.9 + biteTime + 0.1 seconds, so a biteTime under 0.5
            // would bring it before the 2.5 of digestion are over.
            if (giveReward && !isDigesting && food.WorldItem.Data == desiredFoodData && !PlaceMemory.IsThere(rewardPrefab, GetAbove<ScenePlace>()))
            {
                isDigesting = true;
                Start(Reward());
            }
            Destroy(food.SceneObject);
        }
        yield return Wait.Seconds(1.9f);
        eelController.SceneObject.SetActive(false);
        eatRoutine = null;
    }

    private void Follow(EdibleItem food)
    {
        var way = IdealFoodPos.Position - food.Transform.Position;
        // Food 4 metres off to the side is pulled with 14.4 newtons, and lifted with 1.8 by the
        // added half metre. Time.Delta makes an impulse of that force, so the frame rate doesn't
        // change the pull.
        if (way.Length > Reach && food.WorldItem.GetPropertyItem<PhysicsItem>() is { HasRigidbody: true } item)
            item.PrimaryRigidbody.AddForce((way + (Vector3.Up * 0.5f)) * (Pull * Time.Delta), ForceKind.Impulse);
        eelController.Transform.Position = food.Transform.Position;
    }

    /// <summary>Also for who goes away or quits meanwhile: the food is eaten.</summary>
    private IEnumerator Reward()
    {
        try
        {
            yield return Wait.Seconds(SecondsToDigest);
        }
        finally
        {
            SpawnReward();
        }
    }

    private void SpawnReward()
    {
        isDigesting = false;
        var body = SpawnUtils.SpawnFromTemplate<Body>(rewardPrefab, rewardSource.Position, parent: this.GetTransientSceneRoot());
        body.Velocity = rewardSource.Up * rewardSpeed;
        body.AddTorque(new Vector3(Twist(), Twist(), Twist()) * Time.UsualStep, ForceKind.Impulse);

        static float Twist() => SharedRandom.Range(-200, 200);
    }
}
