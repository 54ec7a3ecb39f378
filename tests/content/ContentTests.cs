/*
 * Checks how text files become objects: templates, scenes, references between them, error messages
 * and the store of texts kept between starts. Each test writes small files into its own temporary
 * folder, loads them through Assets and inspects the Lamp components that result. Content folder,
 * asset cache, log event and list of woken lamps are static, so the constructor prepares them and
 * Dispose restores what outlives a test. Error messages are collected and become part of what the
 * tests check.
 */
namespace Tidewick.Tests.Content;

public class Lamp : Component
{
    /// <summary>
    /// This default applies when a template gives no watts.
    /// </summary>
    [Authored] private float watts = 40;
    [Authored] private Transform shade;
    [Authored] private List<Lamp> friends = [];
    [Authored] private Color tint;

    public static readonly List<string> Woken = [];
    public float Watts => watts;
    public Transform Shade => shade;
    public List<Lamp> Friends => friends;
    public Color Tint => tint;

    /// <summary>
    /// Name and watts are noted on creation, which shows both which lamps woke and that their
    /// authored values were filled in beforehand.
    /// </summary>
    protected internal override void OnCreated() => Woken.Add($"{Name} {watts}");
}

public class ContentTests : IDisposable
{
    private readonly World world = new();
    private readonly string folder = Directory.CreateTempSubdirectory("content").FullName;
    private readonly List<string> errors = [];

    public ContentTests()
    {
        Log.OnMessage += Hear;
        Folders.Content = folder;
        Assets.Reset();
        Lamp.Woken.Clear();
    }

    public void Dispose()
    {
        Log.OnMessage -= Hear;
        world.Dispose();
        Directory.Delete(folder, recursive: true);
        Folders.Content = null;
        // The cache is emptied again because its assets came from the folder that has just been
        // deleted.
        Assets.Reset();
    }

    [Fact]
    public void TemplatesAreMadeOfTemplatesWithChanges()
    {
        Write("Lamp.template", "Lamp: { watts: 60 shade: ./Shade friends: [.] tint: #FF0000 } inside: { Shade: { at: [0 1 0] } }");
        Write("Big.template", "from: Lamp scale: 2 Lamp: { watts: 100 } inside: { Shade: { at: [0 2 0] } Cord: { at: [1 0 0] } }");
        Write("Room.scene", "Left: Lamp Right: { from: Big at: [3 0 0] turn: 90 } Dark: { from: Lamp off: true }");

        world.Scenes.Load("Room");

        Assert.Empty(errors);
        // Dark is missing here because an object that is off does not wake. Right has the 100 of
        // Big, not the 60 inherited from Lamp.
        Assert.Equal(["Left 60", "Right 100"], Lamp.Woken);
        var right = Find<Lamp>("Right");
        Assert.Same(right.Transform.Find("Shade"), right.Shade);
        Assert.Same(right, right.Friends.Single());
        // Big moves the shade to height 2, its scale of 2 makes that 4, and the room adds 3 along
        // x. The turn about the vertical leaves this point alone.
        Assert.Equal(new Vector3(3, 4, 0), right.Shade.Position);
        // The Shade in Big changes the inherited one and adds no second; Cord is the other child.
        Assert.Equal(2, right.Transform.ChildCount);
        Assert.Equal(new Color(1, 0, 0), right.Tint);
    }

    [Fact]
    public void AFilesNeighbourIsMeantBeforeANamesakeElsewhere()
    {
        Write("Lamp.template", "Lamp: { watts: 60 }");
        Write("Hut/Lamp.template", "Lamp: { watts: 5 }");
        Write("Hut/Shelf.template", "Lamp: { friends: [Lamp] } inside: { Night: { from: Lamp } }");

        var shelf = Assets.Load<Lamp>("Hut/Shelf");

        // Both the reference in the list and "from" must pick the lamp in Hut with 5 watts over
        // the one outside with 60.
        Assert.Equal(5, shelf.Friends.Single().Watts);
        Assert.Equal(5, shelf.Transform.Find("Night").Get<Lamp>().Watts);
    }

    [Fact]
    public void CopiesOwnWhatIsTheirs()
    {
        Write("Lamp.template", "Lamp: { shade: ./Shade friends: [.] } inside: { Shade: {} }");
        var template = Assets.Load<Lamp>("Lamp");
        for (int i = 0; i < 40; i++) // often enough for the compiled way
        {
            var copy = template.Copy(new Vector3(i, 0, 0), Quaternion.Identity);
            Assert.Equal("Lamp(Clone)", copy.Name);
            Assert.Same(copy.Transform.Child(0), copy.Shade);
            Assert.Same(copy, copy.Friends.Single());
            // A shared list would let a change to one copy reach the template and the other
            // copies.
            Assert.NotSame(template.Friends, copy.Friends);
        }
        // One entry per copy: the template itself must not wake when it is loaded.
        Assert.Equal(40, Lamp.Woken.Count);
        Assert.False(template.SceneObject.ActiveInHierarchy);
    }

    [Fact]
    public void ARingSetsCopiesAroundTheirParent()
    {
        Write("Bowl.template", "inside: { Wall: { ring: 4 at: [0 1 2] turn: [10 0 0] } Board: { ring: [2 180] } }");
        var bowl = Assets.Load<SceneObject>("Bowl").Transform;
        Assert.Equal(["Wall1", "Wall2", "Wall3", "Wall4", "Board1", "Board2"], bowl.Children.ToArray().Select(c => c.Name));
        // Four copies stand 90 degrees apart, so the second wall's place (0, 1, 2) swings round to
        // (2, 1, 0), and its own tilt of 10 is kept.
        Assert.True(Vector3.Distance(new Vector3(2, 1, 0), bowl.Find("Wall2").LocalPosition) < 1e-5f);
        Assert.True(Quaternion.Angle(Quaternion.Euler(10, 90, 0), bowl.Find("Wall2").LocalRotation) < 0.01f);
        // Two copies over 180 degrees are 180 / 2 = 90 apart; the second does not land on the far
        // end.
        Assert.True(Quaternion.Angle(Quaternion.Euler(0, 90, 0), bowl.Find("Board2").LocalRotation) < 0.01f);
        Assert.Empty(errors);
    }

    [Theory] // text of a template, what its fault must name
    [InlineData("Lamp: { watts: bright }", "Lamp.template:1: Lamp/Lamp/Lamp.watts: 'bright' is not a number")]
    [InlineData("\nLamp: { colour: 3 }", "Lamp.template:2")]
    [InlineData("Lamb: {}", "no component class 'Lamb'")]
    [InlineData("Lamp: { shade: ./Shade }", "no object './Shade'")]
    [InlineData("from: Lamp", "made from itself")]
    [InlineData("Lamp: { watts: 3", "'}' is missing")]
    [InlineData("at: 3", "not a vector")]
    public void FaultsNameTheirPlace(string text, string message)
    {
        Write("Lamp.template", text);
        // This valid neighbour is checked too, so the single error must come from the wrong file
        // alone.
        Write("Other.template", "Lamp: { watts: 1 }");
        Assets.CheckAll();
        Assert.Contains(message, Assert.Single(errors));
    }

    [Theory]
    [InlineData("[")]
    [InlineData("{ a: ")]
    public void WhatNeverEndsIsAFaultLikeAnyOther(string level)
    {
        // With 100,000 levels, plain recursion could overflow the stack, which .NET code cannot
        // catch. The parser has to stop by its own limit and throw.
        var fault = Assert.Throws<SheetException>(() => Sheet.Parse("lamps: " + string.Concat(Enumerable.Repeat(level, 100_000))));
        Assert.Contains("levels", fault.Message);
    }

    [Fact]
    public void OneOfManyInAFileCanBeWrongByItself()
    {
        // The braces in the comment and in the quoted tag must not count when the parser looks for
        // the end of an entry.
        Write("Lamps.templates", """
            Big: { Lamp: { watts: 100 } } // not }
            Odd: { Lamp: { watts 3 } }
            Small: { tag: "} \" {" Lamp: 5 }
            """);

        Assert.Equal(100, Assets.Load<Lamp>("Big").Watts);
        Assert.Equal("} \" {", Assets.Load<Lamp>("Small").SceneObject.Tag);
        // Loading its neighbours does not report Odd; its error appears when Odd itself is asked
        // for.
        Assert.Empty(errors);
        Assert.Null(Assets.Load<Lamp>("Odd"));
        Assert.Contains("Lamps.templates:2: Odd: a colon is missing after 'watts'", Assert.Single(errors));
    }

    [Fact]
    public void AFolderInSmallLettersOnlyKeepsFilesTogether()
    {
        Write("Hut/attic/Lamp.template", "Lamp: { watts: 5 }");
        Write("Hut/attic/old.templates", "Candle: { Lamp: 1 }");
        Write("Hut/cellar/old.templates", "Torch: { Lamp: { friends: [Candle Lamp] } }");

        // Attic and cellar are left out of names, so Torch is found directly under Hut and sees
        // Candle and Lamp from the other folder. A bare number after Lamp sets its watts.
        Assert.Equal([1, 5], Assets.Load<Lamp>("Hut/Torch").Friends.Select(static l => l.Watts));
        Assert.Empty(errors);

        Write("Hut/cellar/Lamp.template", "Lamp: {}");
        // The files have been read already, so the cache must be emptied before the second
        // Hut/Lamp can be noticed. One of the two still loads.
        Assets.Reset();
        Assert.NotNull(Assets.Load<Lamp>("Hut/Lamp"));
        Assert.Contains("Hut/Lamp exists already", Assert.Single(errors));
    }

    [Fact]
    public void TextsAreKeptForTheNextStartUntilTheirFilesChange()
    {
        string file = Path.Combine(folder, "Lamps.templates"), place = Path.Combine(folder, "kept", "texts");
        var lastYear = DateTime.UtcNow.AddYears(-1);
        Write("Lamps.templates", "Grün: { Lamp: 4 }\n\nRot: \"größer\"");
        File.SetLastWriteTimeUtc(file, lastYear);
        var first = new KeptBooks(place);
        first.Get(file);
        first.Write();

        // In UTF-8 "größer" takes 8 bytes and "kürzer" 7, so the space at the end keeps the file's
        // length the same. With the time set back as well, nothing outside the text gives the
        // change away.
        Write("Lamps.templates", "Grün: { Lamp: 5 }\n\nRot: \"kürzer\" ");
        File.SetLastWriteTimeUtc(file, lastYear); // so that only the kept text can know the old one
        Assert.Equal(["Grün 1 {Lamp: 4}", "Rot 3 größer"], Says());
        File.SetLastWriteTimeUtc(file, lastYear.AddSeconds(1));
        Assert.Equal(["Grün 1 {Lamp: 5}", "Rot 3 kürzer"], Says());

        // The file's time matches the kept text again, so the damage is the sole reason left not
        // to use it. One flipped bit must send the reader back to the file.
        File.SetLastWriteTimeUtc(file, lastYear);
        byte[] damaged = File.ReadAllBytes(place);
        damaged[^3] ^= 1;
        File.WriteAllBytes(place, damaged);
        Assert.Equal("Rot 3 kürzer", Says()[1]);

        string[] Says()
        {
            // A new store is opened every time, so the answer comes from disk and not from memory.
            var book = new KeptBooks(place).Get(file);
            return [.. book.Parts.Select(p => $"{p.Name} {book.Read(p).Line} {book.Read(p)}")];
        }
    }

    private void Write(string name, string text)
    {
        string file = Path.Combine(folder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
    }

    private void Hear(LogLevel level, string message, string stack, object about)
    {
        // Warnings and other messages are passed over, so an empty list means no errors, not a
        // silent log.
        if (level == LogLevel.Error) errors.Add(message);
    }
}
