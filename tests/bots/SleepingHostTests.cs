using QuillfenVR;

namespace Tidewick.Tests.Bots;

/// <summary>Pip falls asleep, as hosts do when the guest leaves, and wakes again.</summary>
public sealed class SleepingHostTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly Bot pip;

    public SleepingHostTests()
    {
        Resort.Open("Resort");
        world.Step(30);
        pip = World.Current.Scenes.FindAll<Bot>().Single();
    }

    public void Dispose() => world.Dispose();

    private void Sleep(int frames = 5)
    {
        pip.SceneObject.SetActive(false);
        world.Step(frames);
        pip.SceneObject.SetActive(true);
    }

    private static PickupableItem MakeApple(Vector3 at) => Assets.Load<SceneObject>("Items/Apple").Copy(at, Quaternion.Identity, null).Get<PickupableItem>();

    [Fact]
    public void GoesOnWhereHeWas()
    {
        var place = pip.Transform.Position + new Vector3(0.6f, 0f, 0f);
        var costume = Assets.Load<BotCostumeData>("Wardrobe/Captain");
        bool hasArrived = false;
        pip.LocomotionController.OnLocomotionCompleted += (_, _) => hasArrived = true;
        pip.LocomotionController.MoveToPosition(null, place, usePathfinding: false, BotLocomotion.PathTypes.ForwardsSlideIn, BotLocomotion.PathLookTypes.FaceMovementDirection);
        pip.ChangeCostume(null, costume, playEffects: false);
        Sleep();
        world.Run(3f);
        Assert.True(hasArrived);
        Assert.False(pip.LocomotionController.IsLocomoting);
        Assert.Equal(costume, pip.CostumeData);
    }

    [Fact]
    public void TakesNothingInHisSleep()
    {
        var apple = MakeApple(pip.Transform.Position + new Vector3(0f, 0.5f, 0.5f));
        pip.SceneObject.SetActive(false);
        pip.InventoryController.AddItemToInventory(apple.WorldItem);
        pip.InventoryController.EjectInventory(new EjectionMethodInfo());
        world.Step(5);
        pip.SceneObject.SetActive(true);
        Assert.Empty(pip.InventoryController.CurrentInventory);
        Assert.True(apple.Enabled);
        Assert.Equal(BrainCallback_BotInventoryState.States.Idle, pip.InventoryController.CallbackState);
    }

    [Fact]
    public void LeavesNothingBehindWhenHeIsGone()
    {
        var (data, name) = (pip.CostumeData, pip.CostumeData.Name);
        var worn = pip.AllBelow<Transform>().Single(t => t.Name == name).SceneObject;
        EngineObject.Destroy(pip.SceneObject);
        world.Step(2);
        Assert.Same(worn, BotManager.Instance.GetCostume(data).SceneObject);
    }
}
