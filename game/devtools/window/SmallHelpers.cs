/// <summary>For a page's button that completes everything at once. What that means hasn't been settled yet.</summary>
public class DebugHelperCheats : Component
{
    public void CompleteAll() { }
}

namespace QuillfenVR
{
    /// <summary>Shows one of many things at a time: switch another one on, and it takes over. They float.</summary>
    public class AssetBuilder2D : Component
    {
        [Authored] private SceneObject objContainer, notForUseObjContainer;

        private SceneObject currentlyActiveObject;

        protected override void OnCreated() => Physics.Gravity = Vector3.Zero;

        protected override void OnFrame()
        {
            if (objContainer == null || notForUseObjContainer == null || objContainer.Transform.ChildCount == 0) return;

            var previous = currentlyActiveObject;
            SceneObject next = null;
            foreach (var child in objContainer.Transform.Children)
                if (child.SceneObject.ActiveSelf && child.SceneObject != previous) next ??= child.SceneObject;
            currentlyActiveObject = next ?? (previous != null ? previous : objContainer.Transform.Children[0].SceneObject);
            if (next == null && previous != null) return;

            foreach (var child in objContainer.Transform.Children) child.SceneObject.SetActive(child.SceneObject == currentlyActiveObject);
        }
    }

    /// <summary>Which machine to play, where somebody asks.</summary>
    public class EmulationSettings : Asset
    {
        [Authored] public PlatformType CurrentEmulatedPlatform;
        [Authored] public HardwareType CurrentEmulatedHardware;
        [Authored] public bool ShouldOverridePerformanceLevel;
        [Authored] public int OverriddenPerformanceLevel;

        public static EmulationSettings instance => Assets.Load<EmulationSettings>(nameof(EmulationSettings));
    }
}
