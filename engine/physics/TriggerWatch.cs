using System.Runtime.InteropServices;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.DataStructures;
using Jitter2.LinearMath;
using JitterWorld = Jitter2.World;

namespace Tidewick.Engine;

/// <summary>Finds out what is inside the triggers, and tells them who came, stayed and left.</summary>
/// <remarks>
/// The solver knows nothing of triggers: this way they also notice each other, and what sleeps, stands or is moved by code.
/// A collider that is switched off or destroyed inside a trigger is forgotten there without a word.
/// </remarks>
internal sealed class TriggerWatch(JitterWorld solver, PairFilter filter, LayerTable layers)
{
    private readonly List<Zone> zones = [];
    private readonly List<(Collider Trigger, Collider Guest, Event Event)> news = [];
    private Sink found = new([]);
    private int search;

    private enum Event { Entered, Stayed, Left }

    /// <summary>Counts the searches. Colliders and bodies note in which one they were last put elsewhere or changed.</summary>
    public int Round { get; private set; } = 1;

    public Zone Admit(Collider trigger)
    {
        var zone = new Zone(trigger);
        zones.Add(zone);
        return zone;
    }

    public void Dismiss(Zone zone) => zones.Remove(zone);

    /// <summary>Changed since the last search.</summary>
    public List<Collider> Touched { get; } = [];
    public List<Body> Moved { get; } = [];
    private readonly List<RigidBodyShape> restless = [];
    private readonly BoxRow restlessBoxes = new();
    private readonly List<int> touched = [];
    private bool isUnsettled;
    private int listeners;

    /// <summary>An object that was there already got a component that hears triggers.</summary>
    public void NoteListener() => listeners++;

    /// <summary>Something may have left a trigger in which all rested.</summary>
    public void Unsettle() => isUnsettled = true;

    public void Search()
    {
        restless.Clear();
        restlessBoxes.Clear();
        foreach (var proxy in solver.DynamicTree.Proxies.Active)
            if (proxy is RigidBodyShape { RigidBody: not null } part and IColliderPart { IsLeftBehind: false }) restless.Add(part);
        foreach (var body in Moved)
            foreach (var collider in body.Matter.Colliders)
                if (collider.ChangedIn < Round) Touched.Add(collider);
        foreach (var collider in Touched)
            if (collider.Carrier is { IsActive: false }) restless.AddRange(collider.Parts);
        Touched.Clear();
        Moved.Clear();
        foreach (var part in restless)
        {
            var collider = ColliderOf(part);
            isUnsettled |= collider.RestlessIn < Round - 1;
            collider.RestlessIn = Round;
            restlessBoxes.Add(part.WorldBoundingBox, collider.SceneObject.Layer);
        }
        foreach (var zone in zones)
        {
            if (zone.ListenersKnown != listeners) FindListeners(zone);
            if (zone.IsStill && !(isUnsettled && IsDisturbed(zone)) && !restlessBoxes.IsTouched(zone.Box, layers.MaskOf(zone.Layer)))
            {
                StayIn(zone);
                continue;
            }
            if (zone.Trigger.Carrier is null) continue;

            if (zone.Trigger.ChangedIn == Round) FindListeners(zone); // it may hang on another object by now
            if (zone.IsHeard) Search(zone);
            else zone.Sleep();
        }
        isUnsettled = false;
        Round++;
    }

    public void Tell()
    {
        for (int i = 0; i < news.Count; i++)
        {
            var (trigger, guest, what) = news[i];
            // Whoever heard of it first may have switched one of them off.
            if (trigger.Carrier is not null && guest.Carrier is not null) Tell(trigger, guest, what);
        }
        news.Clear();
    }

    /// <summary>Nothing has changed in there.</summary>
    private void StayIn(Zone zone)
    {
        if (!zone.HearsStays) return;

        foreach (var visit in zone.Guests) news.Add((zone.Trigger, visit.Collider, Event.Stayed));
    }

    private void Search(Zone zone)
    {
        search++;
        int told = news.Count;
        var trigger = zone.Trigger;
        var carrier = trigger.Carrier!;
        var form = new TriggerForm((SolidPart)trigger.Parts[0], carrier);
        var box = trigger.Parts[0].WorldBoundingBox;
        for (int i = 0; i < zone.Guests.Count; i++) zone.Guests[i].Collider.LastSeen = (search, i);
        bool isElsewhere = !ReferenceEquals(zone.Owner, trigger.Owner) || zone.HasSlept;
        zone.Owner = trigger.Owner;
        bool rests = Rests(trigger) && !zone.HasSlept;

        found.Proxies.Clear();
        if (rests && !isElsewhere)
        {
            // Of what rests too, nothing can have changed: only the others have to be looked at.
            foreach (var visit in zone.Guests)
            {
                if (visit.Collider.Carrier is null
                    || visit.Collider.Presence != visit.Presence
                    || !ReferenceEquals(visit.Collider.Owner, visit.Owner)
                    || !Rests(visit.Collider))
                {
                    continue;
                }

                visit.Collider.FoundIn = search;
                zone.Next.Add(visit);
                if (zone.HearsStays) news.Add((trigger, visit.Collider, Event.Stayed));
            }
            restlessBoxes.Find(box, Noticed(trigger), touched);
            foreach (int place in touched) found.Proxies.Add(restless[place]);
        }
        else solver.DynamicTree.Query(ref found, box);
        foreach (var proxy in found.Proxies)
        {
            var part = (RigidBodyShape)proxy;
            var guest = ColliderOf(part);
            if (guest.FoundIn == search || ReferenceEquals(part.RigidBody, carrier) || (trigger.Owner is null && guest.Owner is null)) continue;
            if (!ReferenceEquals(part.RigidBody, guest.Carrier)) continue; // left behind

            // Of most, nothing can have changed.
            bool isInside = rests && Rests(guest) ? guest.LastSeen.Search == search
                : filter.Allows(trigger, guest) && form.Holds(part);
            if (!isInside) continue;

            guest.FoundIn = search;
            var visit = new Visit(guest, guest.Presence, guest.Owner);
            bool isKnown = zone.HasSlept || (!isElsewhere && guest.LastSeen.Search == search && zone.Guests[guest.LastSeen.Place] == visit);
            zone.Next.Add(visit);
            if (!isKnown || zone.HearsStays) news.Add((trigger, guest, isKnown ? Event.Stayed : Event.Entered));
        }
        foreach (var visit in zone.Guests)
            if (visit.Collider.FoundIn != search && visit.Collider.Presence == visit.Presence) news.Add((trigger, visit.Collider, Event.Left));
        zone.Turn();
        zone.HasSlept = false;
        // The solver's tree grows in another order with each start of the program; the same run shall tell the same.
        if (news.Count > told + 1) CollectionsMarshal.AsSpan(news)[told..].Sort(static (a, b) => a.Guest.Id.CompareTo(b.Guest.Id));
        zone.IsStill = IsStill(zone);
        if (!zone.IsStill) return;

        (zone.Box, zone.Layer) = (box, trigger.SceneObject.Layer);
        if (zone.Guests.Count > 1) zone.Guests.Sort(static (a, b) => a.Collider.Id.CompareTo(b.Collider.Id));
    }

    /// <summary>Whether a trigger in which all rested, or something in it, has moved, changed or gone.</summary>
    private bool IsDisturbed(Zone zone)
    {
        if (!IsStill(zone)) return true;

        foreach (var visit in zone.Guests)
            if (visit.Collider.Carrier is null || visit.Collider.Presence != visit.Presence) return true;
        return false;
    }

    private bool IsStill(Zone zone)
    {
        if (zone.Trigger.RestlessIn == Round) return false;

        foreach (var visit in zone.Guests)
            if (visit.Collider.RestlessIn == Round) return false;
        return true;
    }

    /// <summary>The layers of which a trigger notices anything.</summary>
    private int Noticed(Collider trigger) => layers.MaskOf(trigger.SceneObject.Layer);

    private bool Rests(Collider collider) =>
        !collider.Carrier!.IsActive && collider.ChangedIn < Round && (collider.Owner is null || collider.Owner.ChangedIn < Round);

    /// <summary>The quick way: nothing else is in the solver's tree.</summary>
    private static Collider ColliderOf(RigidBodyShape part) => part is SolidPart solid ? solid.Collider : ((TrianglePart)part).Collider;

    /// <summary>Whether anybody is told who comes and goes, and wants to hear in each step who is still there.</summary>
    private void FindListeners(Zone zone)
    {
        (zone.ListenersKnown, zone.IsHeard, zone.HearsStays) = (listeners, false, false);
        var last = zone.Trigger.Owner is { } owner ? owner.Transform : null;
        for (var at = zone.Trigger.Transform; at is not null && !zone.IsHeard; at = ReferenceEquals(at, last) ? null : at.Parent)
        {
            foreach (var listener in at.SceneObject.Components)
            {
                zone.IsHeard |= listener.Class.HearsTriggers;
                zone.HearsStays |= listener.Class.HearsStays;
            }
        }
    }

    /// <summary>Goes to the components on the trigger's object. If none there listens, to the next object above, up to the body's.</summary>
    private static void Tell(Collider trigger, Collider guest, Event what)
    {
        var last = trigger.Owner is { } owner ? owner.Transform : null;
        for (var at = trigger.Transform; at is not null; at = at.Parent)
        {
            if (Tell(at.SceneObject, guest, what) || ReferenceEquals(at, last)) return;
        }
    }

    private static bool Tell(SceneObject target, Collider guest, Event what)
    {
        bool isHeard = false;
        for (int i = 0; i < target.Components.Length; i++)
        {
            var listener = target.Components[i];
            if (!listener.Class.HearsTriggers) continue;

            isHeard = true;
            if (what == Event.Stayed) Guard.Run(listener, guest, static (c, other) => c.OnTriggerStayed(other));
            else if (what == Event.Entered) Guard.Run(listener, guest, static (c, other) => c.OnTriggerEntered(other));
            else Guard.Run(listener, guest, static (c, other) => c.OnTriggerLeft(other));
        }
        return isHeard;
    }

    /// <summary>A collider inside a trigger. One that was off meanwhile, or came to another body, counts as a newcomer.</summary>
    internal readonly record struct Visit(Collider Collider, int Presence, Body? Owner);

    /// <summary>A trigger's memory.</summary>
    internal sealed class Zone(Collider trigger)
    {
        public readonly Collider Trigger = trigger;
        public Body? Owner = trigger.Owner;
        public List<Visit> Guests = [], Next = [];

        /// <summary>At the last search, neither the trigger nor anything in it was awake or changed.</summary>
        public bool IsStill;
        public JBoundingBox Box;
        public int Layer;

        /// <summary>As of so many listeners. Where nobody hears of it, nobody looks who is inside.</summary>
        public int ListenersKnown = -1;
        public bool IsHeard, HearsStays;

        /// <summary>Whoever listens from now on is told of those who come, not of those who are there already.</summary>
        public bool HasSlept;

        public void Sleep()
        {
            Guests.Clear();
            (IsStill, HasSlept) = (false, true);
        }

        public void Turn()
        {
            (Guests, Next) = (Next, Guests);
            Next.Clear();
        }
    }

    internal readonly struct Sink(List<IDynamicTreeProxy> proxies) : ISink<IDynamicTreeProxy>
    {
        public readonly List<IDynamicTreeProxy> Proxies = proxies;
        public void Add(in IDynamicTreeProxy proxy) => Proxies.Add(proxy);
    }
}
