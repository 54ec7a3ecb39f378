using QuillfenVR;

/// <summary>Where the game begins: what lives as long as the program, then the first place.</summary>
public static class Resort
{
    public static void Open(string scene)
    {
        LayerSettings.Apply(Physics.Layers);
        if (Assets.Load<QuillfenVRStorage>("Core/Storage") is not { } core)
        {
            Log.Error("The core of the game is missing from its content");
            return;
        }
        SpawnUtils.SpawnFromTemplate(core);
        if (World.Current.Scenes.Load(scene) is not { } place) return;

        World.Current.Scenes.Active = place;

        var start = World.Current.Scenes.FindAll<TeleportZone>().FirstOrDefault(zone => zone.SceneObject.Scene == place);
        if (start != null) QuillfenVRStorage.Instance.MasterHMDAndInputController.Origin.SetPose(start.Transform.Position, start.Transform.Rotation);
    }
}
