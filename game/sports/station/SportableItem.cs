using QuillfenVR;

public partial class SportsStationController
{
    /// <summary>A copy of what the guest gave, to play with or to give back.</summary>
    public class SportableItem
    {
        public SportableItem(WorldItem source, bool spawnActive)
        {
            // It takes the place of the first one.
            WorldItem = source.BuildWorldItemState(representsInstance: true).InstantiateItemFromSerializedInfo(source.Transform.Position, source.Transform.Rotation);
            if (WorldItem == null) return;

            SceneObject = WorldItem.SceneObject;
            // What is never used falls onto the tray the next day, and isn't kept as at rest in the air.
            if (!spawnActive && WorldItem.TryGet(out Body body)) body.Velocity = Vector3.Down;
            SceneObject.SetActive(spawnActive);
            PhysicsItem = WorldItem.Get<PhysicsItem>();
            BuoyancyItem = WorldItem.TryGet(out BuoyancyBodyController floats) ? floats : WorldItem.Add<BuoyancyBodyController>();
        }

        public SceneObject SceneObject { get; }
        public WorldItem WorldItem { get; }
        public PhysicsItem PhysicsItem { get; }
        public BuoyancyBodyController BuoyancyItem { get; }
    }
}
