/// <summary>Makes small players as tall as others, with the reach that belongs to it.</summary>
public class SmallerHumanModeSwitch : OptionSwitch
{
    [Authored] private float smallerHumanScale = 1.25f;

    protected override bool Setting
    {
        get => Rig.IsScaled;
        set
        {
            // A hand that held on would be dragged along.
            if (switchHinge.IsHeld) switchHinge.Grabbable.CurrInteractableHand.TryRelease(applyReleaseForces: true, forced: true);
            var head = Rig.Head.Transform.Position;
            Rig.ApplyUniformScaling(value ? smallerHumanScale : 1f);
            // The backpack stays before the player's eyes.
            GetAbove<BackpackController>().Transform.Position += Rig.Head.Transform.Position - head;
        }
    }
}
