/*
 * While the player leans, loose things near the eyes stop colliding with the head; they are
 * remembered, and collide again once the lean is almost gone.
 */
namespace QuillfenVR;

// Whoever bends over a table with the mouse doesn't see their head, and knocks nothing off with it.
public partial class DesktopPlayer
{
    private const float LeastBend = 0.03f, AroundHead = 0.35f; // metres

    private readonly List<Collider> belowHead = [];

    private void PassOverThings()
    {
        if (rig.Head.HeadFollower is not { PhysicsItem: { } head }) return;

        // A lean of 0.02 gives everything back; at 0.05 things are only added, even if the head
        // has since moved past them.
        if (lean.Length < LeastBend)
        {
            foreach (var thing in belowHead) Pass(thing, false);
            belowHead.Clear();
            return;
        }
        int count = Physics.OverlapSphere(rig.Origin.ToWorldPoint(Eyes), AroundHead, aroundPointer, Touchable);
        for (int i = 0; i < count; i++)
        {
            if (!IsLoose(aroundPointer[i].Body) || IsHeld(aroundPointer[i]) || belowHead.Contains(aroundPointer[i])) continue;

            belowHead.Add(aroundPointer[i]);
            Pass(aroundPointer[i], true);
        }

        void Pass(Collider thing, bool passes)
        {
            // A remembered thing may be destroyed before the lean ends, so both are checked; the
            // head's triggers still notice it.
            foreach (var own in head.AllColliders)
                if (own && thing && !own.IsTrigger) Physics.IgnorePair(own, thing, passes);
        }
    }
}
