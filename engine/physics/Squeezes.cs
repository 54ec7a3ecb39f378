using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>Sees to things that have too little room, as a lemon over which a door opens.</summary>
/// <remarks>
/// What is moved by code doesn't yield: the thing would sink into what it is pressed against, and tremble there for good. So the upper
/// one of the two that squeeze it lets it through, and it stays on what carries it. From the sides, what is moved by code does,
/// unless it carries the thing, as a drawer does.
/// </remarks>
internal static class Squeezes
{
    /// <summary>Metres that a thing may lack.</summary>
    private const float MostLacking = 0.012f;

    /// <summary>Decides anew in each step which of a body's contacts let it through.</summary>
    public static void Ease(RigidBody body, JVector up)
    {
        if (body.MotionType != MotionType.Dynamic) return;

        foreach (var contact in body.Contacts)
            if (contact.Handle.Data.Mode == ContactData.SolveMode.None) contact.Handle.Data.ResetMode();
        if (body.Contacts.Count < 2) return;

        foreach (var contact in body.Contacts)
        {
            // One of the two is at least that deep in it: hardly any ever is.
            var one = new Side(contact, body);
            if (one.Depth < MostLacking / 2f * SolverValues.Scale || !one.IsFirm) continue;

            foreach (var opposite in body.Contacts)
            {
                var other = new Side(opposite, body);
                if (one.Push * other.Push > -0.7f || one.Depth + other.Depth < MostLacking * SolverValues.Scale) continue;
                if (!other.IsFirm || !(one.IsMoved || other.IsMoved) || one.IsFixedTo(other)) continue;

                float slope = (one.Push - other.Push) * up; // 2: the one is right below, the other above
                if (slope < -1f || (slope <= 1f && one.GivesWay(other, body, up))) LetThrough(contact);
                if (slope > 1f || (slope >= -1f && other.GivesWay(one, body, up))) LetThrough(opposite);
            }
        }
    }

    private static void LetThrough(Arbiter contact) => contact.Handle.Data.ResetMode(ContactData.SolveMode.Full);

    /// <summary>What touches a body in one of its contacts.</summary>
    private readonly struct Side
    {
        private readonly RigidBody presser;
        private readonly ulong part;

        /// <summary>Which way it pushes the body out, and how deep it is in there.</summary>
        public readonly JVector Push;
        public readonly float Depth;

        public Side(Arbiter contact, RigidBody body)
        {
            ref var data = ref contact.Handle.Data;
            bool isSecond = ReferenceEquals(contact.Body1, body);
            Depth = float.NegativeInfinity;
            (presser, part) = isSecond ? (contact.Body2, data.Key.Key2) : (contact.Body1, data.Key.Key1);
            for (int i = 0; i < 4; i++)
            {
                if (!Impacts.IsUsed(data, i)) continue;

                ref var point = ref Impacts.PointOf(ref data, i);
                float depth = (contact.Body1.Position + point.RelativePosition1 - contact.Body2.Position - point.RelativePosition2) * point.Normal;
                if (depth > Depth) (Depth, Push) = (depth, isSecond ? -point.Normal : point.Normal);
            }
        }

        /// <summary>Never yields, nor means to hold what it presses.</summary>
        public bool IsFirm => presser.MotionType != MotionType.Dynamic && presser.Tag is not Body { Pinches: true };
        public bool IsMoved => presser.MotionType == MotionType.Kinematic;

        public bool GivesWay(in Side other, RigidBody body, JVector up) => other.Carries(body, up) || (IsMoved && !Carries(body, up));

        private bool Carries(RigidBody body, JVector up)
        {
            foreach (var contact in body.Contacts)
            {
                var below = new Side(contact, body);
                if (ReferenceEquals(below.presser, presser) && below.Push * up > 0.7f) return true;
            }
            return false;
        }

        /// <summary>Two walls of one holder leave the room that they always did. A single part pushes both ways where it sticks in something hollow.</summary>
        public bool IsFixedTo(in Side other) => ReferenceEquals(presser, other.presser) && part != other.part;
    }
}
