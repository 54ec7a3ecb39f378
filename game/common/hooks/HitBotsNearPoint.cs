/*
 * Looks about ten times a second for bots around this object and makes each react once per
 * enabling. The list of those already hit is emptied before the routine starts, and the routine
 * runs until disabling stops it.
 */
using System.Collections;

/// <summary>Knocks each host that comes near, once.</summary>
public class HitBotsNearPoint : Component
{
    private const float CheckInterval = 0.1f;

    /// <summary>Metres, whatever the height.</summary>
    [Authored] private float radius = 1f;

    private readonly List<Bot> alreadyHit = [];

    protected override void OnEnabled()
    {
        alreadyHit.Clear();
        Start(LookForBots());
    }

    protected override void OnDisabled() => StopRoutines();

    private IEnumerator LookForBots()
    {
        for (var wait = Wait.Seconds(CheckInterval); ;)
        {
            yield return wait;

            if (!BotManager.Instance) continue;

            foreach (var bot in BotManager.Instance.BotsInScene)
            {
                var away = bot.Transform.Position - Transform.Position;
                // With a radius of 1, a bot 0.6 away in x and 0.6 in z is at about 0.85 and is
                // hit; at exactly 1 it is not.
                if (new Vector2(away.x, away.z).Length >= radius || alreadyHit.Contains(bot)) continue;

                alreadyHit.Add(bot);
                bot.ForceBasicHitReaction();
            }
        }
    }
}
