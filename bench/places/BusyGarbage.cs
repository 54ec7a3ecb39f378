using QuillfenVR;

namespace Tidewick.Bench;

/// <summary>Bytes that a frame leaves while the guest holds a thing and looks at the watch, and while a host there tells a story.</summary>
public sealed class BusyGarbage : CountInScenes
{
    private const int Arrival = 900, Grasp = 90;

    public override double Most => 256;
    public override string Unit => "B";

    public override IEnumerable<(string Name, double Value)> MeasureIn(string scene)
    {
        using var world = new World();
        using var drawing = new WorldDrawing(world, null);
        Resort.Open(scene);
        Frames.Run(world, Arrival); // hosts have greeted
        if (TakeNearest(world) is { } thing)
        {
            world.Devices.Keys.Report(Key.Q, true);
            Frames.Run(world, Grasp);
            yield return ($"bytes left by a frame of {scene}, the {thing} in hand and the watch before the eyes", Garbage.Usual(world));
            world.Devices.Keys.Report(Key.Q, false);
        }
        if (world.Scenes.FindAll<BotVoiceController>().FirstOrDefault(static v => v.IsActive) is not { } voice) yield break;

        var story = new BotActionData();
        story.EditorSetVoClip(Assets.Load<SoundClip>("book_story")); // longer than all the spans
        voice.PlayAudio(story, BotVoiceController.VOImportance.OverrideAllSpeakers, BotVoiceController.VOType.Normal);
        Frames.Run(world, Grasp);
        if (voice.IsVoicePlayingInProgress) yield return ($"bytes left by a frame of {scene} while a host speaks", Garbage.Usual(world));
    }

    /// <summary>Returns what the mouse holds then; null where nothing lies in reach.</summary>
    private static string TakeNearest(World world)
    {
        var eye = Rig.HMDCamera.Transform.Position;
        foreach (var item in world.Scenes.FindAll<PickupableItem>().Where(i => i.IsActive && Vector3.Distance(i.Transform.Position, eye) < 1.5f)
            .OrderBy(i => Vector3.Distance(i.Transform.Position, eye)).Take(8).ToArray())
        {
            _ = new InputScript($"0: {{ mouse: {{ left: up aim: {item.Name} in: 30 }} }} 60: {{ mouse: {{ left: down }} }}", world);
            Frames.Run(world, 60 + Grasp);
            if (item.IsCurrInHand) return item.Name;
        }
        return null;
    }
}
