/*
 * Checks how conditions gate an object's operation, and how the platform in use decides which
 * objects change state and which templates get added. Each test writes small templates or a scene
 * into a TestWorld and loads them, after the constructor has written the build info that names the
 * platform. ConditionalDoor is the subject for the conditions: its authored answers become one
 * Condition each, and IsOpen records that the operation ran.
 */
using QuillfenVR;

namespace Tidewick.Tests.Platform;

public sealed class ConditionTests : IDisposable
{
    private readonly TestWorld world = new();

    public ConditionTests() => world.WriteContent("FenBuildInfo.asset", "FenBuildInfo: { CurrentPlatform: SteamVR }");

    public void Dispose() => world.Dispose();

    /// <summary>
    /// With no answers ALL and NONE hold, since nothing contradicts them, while ONE fails for want
    /// of a yes.
    /// </summary>
    [Theory] // how the conditions combine, their answers, whether the object acts
    [InlineData("ALL", "", true)]
    [InlineData("NONE", "", true)]
    [InlineData("ONE", "", false)]
    [InlineData("ALL", "yes yes", true)]
    [InlineData("ALL", "yes no", false)]
    [InlineData("NONE", "no no", true)]
    [InlineData("NONE", "no yes", false)]
    [InlineData("ONE", "no yes", true)]
    [InlineData("ONE", "no no", false)]
    public void ConditionsCombine(string relation, string answers, bool acts)
    {
        world.WriteContent("Door.template", $"ConditionalDoor: {{ logicalRelation: {relation} awake: true answers: [{answers}] }}");
        Assert.Equal(acts, Assets.Load<ConditionalDoor>("Door").Copy().IsOpen);
    }

    [Fact]
    public void WrongConditionsAreRefused()
    {
        var door = world.Make<ConditionalDoor>();
        // DoObjectOperation does exist on the door, but it returns nothing where Says returns a
        // bool, so it can't answer as a condition.
        Assert.Throws<Condition.InvalidConditionFunctionException>(() => Condition.Create(door, "DoObjectOperation", []));
        Assert.Contains("parameter answer for", Assert.Throws<InvalidCastException>(() => Condition.Create(door, "Says", ["maybe"])).Message);
    }

    [Theory] // whether the list holds the hardware in use, then whether the object ends up active
    [InlineData("SteamVRCompatible", false)]
    [InlineData("Quest", true)]
    public void OtherHardwareLeavesObjectsAlone(string hardware, bool isActive)
    {
        // The platform is SteamVR: the first list covers it and the sign is switched off, the
        // second doesn't and the sign keeps its active state.
        world.WriteContent("Sign.template", $"HardwareConditionalObjectState: {{ validHardwareTypes: {hardware} activeStateIfValid: false awake: true }}");
        Assert.Equal(isActive, Assets.Load<SceneObject>("Sign").Copy().ActiveSelf);
    }

    [Fact]
    public void TemplatesAreAddedWhereTheyAreMeant()
    {
        world.WriteContent("Lamp.template", "");
        world.WriteContent("Room.scene", """
            Here: { PlatformDependentLoader: { platforms: [SteamVR Pico] templatePaths: ["Assets/Resources/Lamp.template" "Elsewhere/Lamp.template"] } }
            Nowhere: { PlatformDependentLoader: { templatePaths: ["Assets/Resources/Lamp.template"] } }
            """);
        var room = world.Scenes.Load("Room");
        world.ExpectError("Load skipped! Template Path: Elsewhere/Lamp.template");
        // Of three chances for a lamp one is left: the path under Elsewhere is skipped with an
        // error, and the second loader names no platform.
        Assert.Single(world.Scenes.Active.Roots.Concat(room.Roots), r => r.Name == "Lamp");
    }
}

public class ConditionalDoor : ConditionalObject
{
    [Authored] private bool[] answers = [];

    public bool IsOpen { get; private set; }

    /// <summary>
    /// Answers of [yes no] give two conditions, Says(true) and Says(false). The method is found by
    /// its name, which WrongConditionsAreRefused spells out as text, so a renaming has to reach
    /// there too.
    /// </summary>
    protected override List<Condition> SetConditions() => [.. answers.Select(a => Condition.Create(this, nameof(Says), [a]))];
    protected override void DoObjectOperation() => IsOpen = true;

    private static bool Says(bool answer) => answer;
}
