/*
 * Works the tree machine by its sliders and its button, and compares grown trees with wanted ones.
 * Slider values shape the tree, and a press of the button has it judged against the present
 * picture. The long test passes through four pictures in order, then makes bonsais and takes one
 * through a saved state. The last test needs no machine: it builds bare property items and checks
 * the score and the verdict for them.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>A tree like the one in the picture.</summary>
public sealed class TreeMachineTests : IDisposable
{
    private readonly TestWorld world = new();
    /// <summary>
    /// Set in the constructor and not by an initializer, since the machine can be found only once
    /// the scene is open.
    /// </summary>
    private readonly TreeGenerationMachine machine;

    public TreeMachineTests()
    {
        Resort.Open("Forest/AtTheTreeMachine");
        world.Run(2f);
        machine = Find<TreeGenerationMachine>();
    }

    public void Dispose() => world.Dispose();

    private LimitedIndirectGrabbableController Control(string name) => machine.Transform.Find($"Panel/{name}").Get<LimitedIndirectGrabbableController>();

    [Fact]
    public void TheMouseGrowsTheGreatestTree()
    {
        world.Take(Control("Forks"));
        world.PushMouse(new(0f, 5f), frames: 40);
        world.HoldButton(false);
        // 63 is 1 + 2 + 4 + 8 + 16 + 32, six levels with each twice as large as the one before, so
        // the drag must take the slider far enough for the full tree.
        Assert.Equal(63, machine.AllBelow<FractalTreeBranch>().Length); // as many as the last pictures want
    }

    [Theory]
    [InlineData("LeftLength", "Branch1")]
    [InlineData("RightLength", "Branch2")]
    public void ABranchGrowsOnTheSideOfItsSlider(string slider, string branch)
    {
        Control("Forks").SetNormalizedAxisValue(0.3f, suppressEvents: false, suppressSounds: true);
        world.Step(3);
        // Measured with the forks already set, so that the slider under test is the sole change
        // between the two readings.
        float before = Across();
        Control(slider).SetNormalizedAxisValue(1f, suppressEvents: false, suppressSounds: true);
        world.Step(3);
        Assert.True(Across() > before + 0.02f, $"{before} became {Across()}");

        float Across()
        {
            var tip = machine.AllBelow<FractalTreeBranch>().Single(b => b.Name == branch).EndTransform.Position;
            // How far the tip lies from the tub along the machine's right. The sign is turned for
            // the left slider, so growth outwards counts as positive on both sides: a tip 0.1 to
            // the left gives -0.1 * -1 = 0.1.
            return Vector3.Dot(tip - machine.Transform.Find("Tub").Position, machine.Transform.Right) * (slider[0] == 'L' ? -1f : 1f);
        }
    }

    [Fact]
    public void FourPicturesAndABonsai()
    {
        // forks, lengths and turns of each picture, as the controls show them
        (float, float, float, float, float)[] pictures =
            [(0.45f, 0f, 0f, 0.5f, 0.5f), (0.85f, 1f, 1f, 0.222f, 0.778f), (1f, 0.5f, 0.5f, 1f, 0f), (1f, 1f, 0.25f, 0.133f, 0.333f)];
        foreach (var (forks, left, right, leftTurn, rightTurn) in pictures)
        {
            Assert.False(machine.Transform.Find("Frame/Score").SceneObject.ActiveSelf);
            // Judged before the sliders are turned, so the tree still has the shape of the
            // previous picture and must be found wrong. This shows that the machine has moved on
            // to a new picture.
            Judge();
            Assert.Contains(machine.Transform.Find("Panel").AllBelow<MeshRenderer>(), static r => r.SharedMaterial?.Name == "BulbWrong");
            Turn("Forks", forks);
            Turn("LeftLength", left);
            Turn("RightLength", right);
            Turn("LeftTurn", leftTurn);
            Turn("RightTurn", rightTurn);
            world.Step(3);
            Judge();
            Assert.DoesNotContain(machine.Transform.Find("Panel").AllBelow<MeshRenderer>(), static r => r.SharedMaterial?.Name == "BulbWrong");
            // Gives the machine time to move on before the next round judges again.
            world.Run(2.5f);
        }
        Assert.True(machine.Transform.Find("Frame/Score").SceneObject.ActiveSelf);
        // With the pictures done, further presses on the finished tree yield bonsais.
        for (int i = 0; i < 4; i++)
        {
            Judge();
            world.Run(1f);
        }
        var bonsai = Find<Replica>("Bonsai");
        Assert.True(bonsai.AllBelow<MeshRenderer>().Length > 60);
        foreach (var pot in world.Scenes.FindAll<BonsaiTree>())
            Assert.InRange(machine.Transform.ToLocalPoint(pot.Transform.Position).y, 0.75f, 1.05f); // on the table, beside what lies there; the last stands on another
        // Positions in the bonsai's own space, so they can be compared with those of the copy
        // wherever it appears.
        var tree = Branches(bonsai);
        Assert.All(tree, b => Assert.InRange(Vector3.Distance(b, new(0f, 0.2f, 0f)), 0f, 0.3f));

        // It comes back from a saved game as it was.
        var state = bonsai.Get<WorldItem>().BuildWorldItemState(representsInstance: true);
        // Destroyed only after its state has been built; the copy then comes from that state
        // alone.
        EngineObject.Destroy(bonsai.SceneObject);
        var again = Branches(state.InstantiateItemFromSerializedInfo().Get<Replica>());
        // Zip stops at the shorter list, so without equal lengths missing branches would go
        // unnoticed.
        Assert.Equal(tree.Length, again.Length);
        Assert.All(tree.Zip(again), static pair => Assert.True(Vector3.Distance(pair.First, pair.Second) < 0.001f));

        static Vector3[] Branches(Replica bonsai) =>
            [.. bonsai.CorePivot.AllBelow<MeshRenderer>().Where(static r => r.Name.Contains("Branch")).Select(r => bonsai.Transform.ToLocalPoint(r.Transform.Position))];

        void Turn(string name, float value) => Control(name).SetNormalizedAxisValue(value, suppressEvents: false, suppressSounds: true);

        // One full press: held down for a tenth of a second, let go, then waited for until the
        // button is back up, so the next call is a new press. The wait ends after 300 steps, and a
        // button that sticks fails the test.
        void Judge()
        {
            var button = machine.GetBelow<PushableButton>();
            button.LockUpper();
            world.Run(0.1f);
            button.Unlock();
            for (int i = 0; i < 300 && !button.IsAtRestingPosition; i++) world.Step();
            Assert.True(button.IsAtRestingPosition);
        }
    }

    [Theory] // of the other tree: forks, lengths, turns; the score, and whether it will do
    [InlineData(3, 0.7f, 0.7f, 30f, 30f, 1f, true)]
    [InlineData(3, 0.71f, 0.7f, 30f, 30f, 0.996f, true)]
    [InlineData(3, 0.73f, 0.7f, 30f, 30f, 0.989f, false)]
    [InlineData(4, 0.7f, 0.7f, 30f, 30f, 0.976f, false)]
    [InlineData(3, 0.7f, 0.7f, 30f, 75f, 0.929f, false)]
    public void TreesAreCompared(int forks, float ratio1, float ratio2, float angle1, float angle2, float score, bool isRight)
    {
        // The first tree stays the same and the table varies the second, so its first row compares
        // equal trees and scores 1.
        var (tree, wanted) = (Make(3, 0.7f, 0.7f, 30f, 30f), Make(forks, ratio1, ratio2, angle1, angle2));
        Assert.Equal(score, FractalTreePropertyItem.GetFracralTreeScore(tree, wanted), 0.001f);
        // In the table a length off by 0.01 scores 0.996 and will do, while one off by 0.03 scores
        // 0.989 and will not. One fork more, or 45 degrees of turn on one side, costs more still.
        Assert.Equal(isRight, FractalTreePropertyItem.ShouldLevelUp(tree, wanted));

        // Data is set on the bare item before the property is added and initialised. The last
        // argument of Init is 0 for both trees, so it adds no difference.
        FractalTreePropertyItem Make(int n, float r1, float r2, float a1, float a2)
        {
            var made = world.Make<WorldItem>();
            made.ManualSetData(Assets.Load<WorldItemData>("Forest/GrownTree"));
            var item = made.Add<FractalTreePropertyItem>();
            item.Init(n, r1, r2, a1, a2, 0f);
            return item;
        }
    }
}
