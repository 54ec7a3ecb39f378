namespace QuillfenVR;

/// <summary>What a key would do for the hand at this moment.</summary>
public enum Lesson
{
    None, Take, Click, Eat, Blow, Groom, Drink, Pour, Wear, TakeOff, Read, Peer, Use, Crack, Knit, Cast, Reel, Unhook, Lift,
    Selfie, Wave, Both, Paddle, Pose, Lean, Ski, Fly, Tilt, Twirl, Shake, Throw, Chop, Shoot, Return, PutDown, LetGo, Launch, PutAway, Travel
}
