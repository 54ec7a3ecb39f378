using QuillfenVR;
using QuillfenVR.Brain;

namespace Tidewick.Tests.Brain;

/// <summary>Verbs that tell what brains do.</summary>
public class BrainControlledModule_Test : BrainControlledModule
{
    public static readonly List<string> Log = [];

    private BrainEffectInstance staying;

    /// <summary>Where it was said, if not on the object called Thing.</summary>
    public void Say(BrainEffectInstance effect, string word)
    {
        Log.Add(Name == "Thing" ? word : $"{Name} {word}");
        Complete(effect);
    }

    public void Work(BrainEffectInstance effect, float seconds) => CompleteAfter(effect, seconds);

    /// <summary>Lasts until work beside it is stopped.</summary>
    public void Stay(BrainEffectInstance effect) => staying = effect;

    public override void CancelCallbackForEffect(BrainEffectInstance effect)
    {
        base.CancelCallbackForEffect(effect);
        if (effect.Effect.FunctionToCall == nameof(Work)) Complete(staying);
    }

    [BrainEffectOutcomes("Left", "right")]
    public void Turn(BrainEffectInstance effect, bool left) => Complete(effect, left ? "Left" : "right");

    public void Break(BrainEffectInstance effect) => throw new InvalidOperationException("broken verb");
}

/// <summary>A world in which brains run, and brains from text.</summary>
public sealed class BrainWorld : IDisposable
{
    private readonly TestWorld world = new();

    public BrainWorld()
    {
        BrainControlledModule_Test.Log.Clear();
        world.WriteContent("BrainVariableList.asset", "BrainVariableListData: { variables: { isOpen: bool } saved: { visitors: int } }");
        world.WriteContent("verbs.events", "GRABBED: 1 FED_TO: 2 RESPAWN: 0 HEATED_TO_DEGREES: 1");
        world.WriteContent("things.assets", "Mug: { WorldItemData: {} } Apple: { WorldItemData: {} } Friend: { UniqueObjectData: {} }");
        world.Make<UniqueObjectManager>();
        world.Make<WorldItemTrackingManager>();
        world.Make<BrainManager>();
        world.Make<WorldEventsManager>();
        world.Make<CoreSystemsUpdater>();
    }

    public static List<string> Said => BrainControlledModule_Test.Log;
    public TestWorld World => world;

    public void Dispose() => world.Dispose();
    public void Run(float seconds) => world.Run(seconds);

    /// <summary>What was said since the last question.</summary>
    public static string Taken()
    {
        string said = string.Join(' ', Said);
        Said.Clear();
        return said;
    }

    /// <summary>A brain from its text. All assets are loaded anew.</summary>
    public BrainData Write(string text, string name = "Test")
    {
        world.WriteContent(name + ".brain", text);
        return Assets.Load<BrainData>(name);
    }

    /// <summary>An object that runs a brain.</summary>
    public BrainControlledObjectInstance Make(BrainData brain, Action<SceneObject> prepare = null)
    {
        var thing = new SceneObject("Thing");
        thing.SetActive(false);
        prepare?.Invoke(thing);
        thing.Add<BrainControlledModule_Test>();
        var instance = thing.Add<BrainControlledObjectInstance>();
        instance.ManualSetBrain(brain);
        thing.SetActive(true);
        return instance;
    }

    /// <summary>An object without a brain, on which the brains of others can act.</summary>
    public void MakeFriend()
    {
        var thing = new SceneObject("Friend");
        thing.SetActive(false);
        thing.Add<UniqueObject>().TransferSettings(Assets.Load<UniqueObjectData>("Friend"));
        thing.Add<BrainControlledObjectInstance>();
        thing.Add<BrainControlledModule_Test>();
        thing.SetActive(true);
    }
}
