/*
 * Passes each call on to the physics of whichever world is current at that moment, and keeps no
 * state of its own. Queries leave triggers out of the request unless the caller passes true, and
 * name all layers unless given a mask.
 */
namespace Tidewick.Engine;

/// <summary>The current world's physics, as game code asks for it.</summary>
public static class Physics
{
    /// <summary>
    /// Looked up anew on each use, so calls follow a change of world. The prefix is needed: plain
    /// World would mean this property.
    /// </summary>
    private static PhysicsWorld World => Engine.World.Current.Physics;

    /// <summary>
    /// Setting this reaches only the world current at that moment.
    /// </summary>
    public static Vector3 Gravity { get => World.Gravity; set => World.Gravity = value; }
    public static LayerTable Layers => World.Layers;

    public static void IgnorePair(Collider a, Collider b, bool ignore = true) => World.IgnorePair(a, b, ignore);

    public static bool Raycast(Vector3 origin, Vector3 direction, out RayHit hit, float distance = float.PositiveInfinity,
        int layers = PhysicsWorld.AllLayers, bool triggers = false) => World.Raycast(origin, direction, out hit, distance, layers, triggers);

    /// <summary>
    /// The caller provides the memory for the hits, so its span's length limits how many can be
    /// handed back.
    /// </summary>
    public static int RaycastAll(Vector3 origin, Vector3 direction, Span<RayHit> hits, float distance = float.PositiveInfinity,
        int layers = PhysicsWorld.AllLayers, bool triggers = false) => World.RaycastAll(origin, direction, hits, distance, layers, triggers);

    public static int OverlapSphere(Vector3 center, float radius, Span<Collider> found, int layers = PhysicsWorld.AllLayers,
        bool triggers = false) => World.OverlapSphere(center, radius, found, layers, triggers);

    public static int OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation, Span<Collider> found,
        int layers = PhysicsWorld.AllLayers, bool triggers = false) => World.OverlapBox(center, halfSize, rotation, found, layers, triggers);

    public static int OverlapCapsule(Vector3 start, Vector3 end, float radius, Span<Collider> found, int layers = PhysicsWorld.AllLayers,
        bool triggers = false) => World.OverlapCapsule(start, end, radius, found, layers, triggers);

    /// <summary>
    /// Unlike the rays, a sweep has no default distance: the caller must give one.
    /// </summary>
    public static int SweepBox(Vector3 center, Vector3 halfSize, Quaternion rotation, Vector3 direction, float distance, Span<RayHit> hits,
        int layers = PhysicsWorld.AllLayers, bool triggers = false) =>
        World.SweepBox(center, halfSize, rotation, direction, distance, hits, layers, triggers);

    /// <summary>
    /// Takes no layers or trigger flag, as the caller names both colliders.
    /// </summary>
    public static bool FindPenetration(Collider a, Collider b, out Vector3 direction, out float depth) =>
        World.FindPenetration(a, b, out direction, out depth);
}
