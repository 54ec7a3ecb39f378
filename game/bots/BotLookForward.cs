/// <summary>Lets bots ride on moving objects, each at its own moment of the ride, and look ahead.</summary>
public class BotLookForward : Component
{
    protected override void OnStarted()
    {
        foreach (var bot in AllBelow<Bot>())
        {
            if (bot.GetAbove<ClipPlayer>() is { Clip: { } ride } carrier)
            {
                carrier.Play();
                carrier[ride.Name].NormalizedTime = SharedRandom.Value;
                carrier.Sample();
            }
            bot.NestWithinObject(bot.Transform.Parent, 0f, Bot.NestTypes.LockPositionAndRotation);
            bot.Transform.LookAt(bot.Transform.Position + bot.Transform.Parent.Forward);
        }
    }
}
