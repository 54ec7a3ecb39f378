using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>A game of holding out in a snowstorm: a countdown, snowballs, and a row of lamps that show how much the player can still take.</summary>
/// <remarks>Its brain hears ENDED when the game is lost, and ACTIVATED when it is won.</remarks>
public class BrainControlledModule_ExtremeWeather : BrainControlledModule
{
    // Seconds.
    private const float TIMER_DURATION = 15f, LEVEL_TWO_TIMER_DURATION = 30f, EjectDelay = 0.1f;
    private const int FramesToWatchTarget = 3;

    [Authored] private MountainSnowstormController snowStormController;

    /// <summary>One for each point of health, in the order in which they turn bad.</summary>
    [Authored] private List<Renderer> healthIndicators = [];
    [Authored] private Material goodHealthMaterial, badHealthMaterial;
    [Authored] private WorldItemData weatherGameData;
    [Authored] private Text timerText;
    [Authored] private SceneObject snowballPrefab;
    [Authored] private List<Transform> snowballSpawnLocations = [];

    private int currentHealth, shownSeconds = -1;
    private float timer;
    private bool isCounting;
    private Routine timerRoutine;

    // Who went away in the storm has to see the rest of it.
    protected override void OnEnabled()
    {
        if (isCounting) timerRoutine = Start(GameTimer()).WaitForGuest();
    }

    // ---- the storm ----

    /// <param name="level">0 is a short game, 1 a long one.</param>
    public void StartWind(BrainEffectInstance requestingEffect, int level)
    {
        snowStormController.StartSnowstorm();
        if (level is 0 or 1) timer = level == 0 ? TIMER_DURATION : LEVEL_TWO_TIMER_DURATION;
        isCounting = true;
        Stop(timerRoutine);
        timerRoutine = Start(GameTimer()).WaitForGuest();
        Complete(requestingEffect);
    }

    public void StopWind(BrainEffectInstance requestingEffect)
    {
        snowStormController.StopSnowstorm();
        isCounting = false;
        Stop(timerRoutine);
        Complete(requestingEffect);
    }

    public void SetWindDirection(BrainEffectInstance requestingEffect, Vector3 windDirection)
    {
        snowStormController.SetWindDirection(windDirection);
        Complete(requestingEffect);
    }

    public void SetWindIntensity(BrainEffectInstance requestingEffect, float windIntensity)
    {
        snowStormController.SetMaxIntensity(windIntensity);
        Complete(requestingEffect);
    }

    // ---- the game ----

    public void ResetHealth(BrainEffectInstance requestingEffect)
    {
        currentHealth = healthIndicators.Count;
        Show(goodHealthMaterial);
        Complete(requestingEffect);
    }

    public void TakeDamage(BrainEffectInstance requestingEffect)
    {
        currentHealth--;
        if (currentHealth <= 0)
        {
            Show(badHealthMaterial);
            WorldEventsManager.Instance.EventOccurredSingleItem(weatherGameData, WorldEvents.ENDED);
        }
        else healthIndicators[healthIndicators.Count - currentHealth - 1].SharedMaterial = badHealthMaterial;
        Complete(requestingEffect);
    }

    private void Show(Material health)
    {
        foreach (var indicator in healthIndicators) indicator.SharedMaterial = health;
    }

    private IEnumerator GameTimer()
    {
        for (; timer > 0f; timer -= Time.Delta)
        {
            ShowSeconds((int)timer);
            yield return null;
        }
        isCounting = false;
        WorldEventsManager.Instance.EventOccurredSingleItem(weatherGameData, WorldEvents.ACTIVATED);
    }

    private void ShowSeconds(int seconds)
    {
        if (seconds == shownSeconds) return;

        shownSeconds = seconds;
        timerText.Value = $"{seconds / 60}:{seconds % 60:D2}";
    }

    // ---- snowballs ----

    /// <param name="target">Who is to be hit.</param>
    /// <param name="overallSpeed">Metres a second, as on the straight way.</param>
    /// <param name="useDeadReckoning">Aims where the target will be.</param>
    /// <param name="accuracy">1 hits.</param>
    public void ThrowSnowball(BrainEffectInstance requestingEffect, UniqueObjectData target, float overallSpeed, bool useDeadReckoning, float accuracy)
    {
        Complete(requestingEffect);
        if (DesktopPlayer.HasPaused) return; // the countdown waits, too

        var snowball = SpawnUtils.SpawnFromTemplate(snowballPrefab);
        if (snowball.TryGet<Body>(out var body)) Start(InternalEjectHandler_ThrowToLocation(body, target, overallSpeed, useDeadReckoning, accuracy));
    }

    private IEnumerator InternalEjectHandler_ThrowToLocation(Body snowball, UniqueObjectData location, float overallSpeed, bool useDeadReckoning, float accuracy)
    {
        var from = MathUtils.Random(snowballSpawnLocations);
        try
        {
            yield return Wait.Seconds(EjectDelay);
        }
        finally
        {
            if (snowball) snowball.IsKinematic = false;
        }
        if (!snowball) yield break;

        var target = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(location);
        snowball.Transform.SetPose(from.Position, Quaternion.LookRotation(target.Transform.Position - from.Position));

        var velocity = Vector3.Zero;
        if (useDeadReckoning && target.TryGet<Body>(out var body) && !body.IsKinematic) velocity = body.Velocity;
        else if (useDeadReckoning)
        {
            var before = target.Transform.Position;
            float seconds = 0f;
            for (int i = 0; i < FramesToWatchTarget || seconds == 0f; i++) // time may stand still meanwhile
            {
                yield return null;
                seconds += Time.Delta;
            }
            velocity = (target.Transform.Position - before) / seconds;
        }
        if (snowball)
            snowball.Velocity = PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(snowball, target.Transform.Position, velocity, overallSpeed, accuracy, out _, out _);
    }
}
