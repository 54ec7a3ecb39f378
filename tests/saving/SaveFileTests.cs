/*
 * Checks the save file format and the handling of damaged saves, by running SaveStateWriter and
 * SaveStateReader against real files and hand-built bytes. Tests of the format build the expected
 * bytes with Bytes, wrap values with Holding, and unwrap them with Held after Read. Tests of
 * damage go through Write and ReadSlot, which work on the slot file and its .bak and .tmp
 * neighbours. xUnit makes a new instance for each test case, so each has its own folder and
 * TestWorld. An error that a test provokes in the log is then claimed with world.ExpectError, one
 * call per error.
 */
using System.Text;
using QuillfenVR.Saving;

namespace Tidewick.Tests.Saving;

public sealed class SaveFileTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly string folder = Directory.CreateTempSubdirectory("saves").FullName;

    private string Slot => Path.Combine(folder, "TidewickSave.dat");

    public void Dispose()
    {
        world.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Merry is 3 and not 1, so a file that held the position of a member instead of its value
    /// would fail the tests.
    /// </summary>
    public enum Mood { Calm, Merry = 3 }

    /// <summary>
    /// With this attribute saving is by choice: Name is marked and is written, while Secret is left
    /// out and comes back as 7 from its initializer, whatever it was when saved.
    /// </summary>
    [SaveAndLoadSupportedClass]
    public class Shell
    {
        [SaveAndLoad] public string Name;
        public int Secret = 7;
    }

    /// <summary>
    /// Carries no attribute, yet the private list, the property and the public field all have to
    /// survive. Shells has no setter, so the list can only return by way of the private field or by
    /// being filled in place.
    /// </summary>
    public class Beach
    {
        private readonly List<Shell> shells = [];
        public Mood Mood { get; set; }
        public HashSet<string> Visitors = [];
        public List<Shell> Shells => shells;
    }

    /// <summary>Players' files look like this: the format must never change.</summary>
    [Fact]
    public void AFileIsTheSameToTheByte()
    {
        // Three things here must leave no trace in the bytes: the variable with an empty ID, the
        // field Owner whose value is null, and the scene Beach that has no items. That is why the
        // counts below are 1 variable, 1 field and 0 scenes.
        var state = new SaveState
        {
            Timestamp = new DateTime(2024, 5, 6, 7, 8, 9, DateTimeKind.Utc),
            CurrentScene = "Resort",
            GlobalBrainVariableList = new() { ListID = "Global", Variables = [new() { ID = "Met", IntValue = 1 }, new() { ID = "" }] },
            GlobalPersistentItems = [new()
            {
                ID = "Watch", IsUnique = true, UniqueName = "Watch", PropertyItemStates = [new()
                {
                    PropertyItemType = "Tidewick.Strap, Game",
                    Properties = [new() { Key = "Tint", Object = new Color(1, 0.5f, 0, 1) }],
                    Fields = [new() { Key = "Holes", Object = 5 }, new() { Key = "Owner", Object = null }],
                    MethodResults = [new() { Key = "IsWorn", Object = true }],
                }],
            }],
            SceneStates = [new() { SceneName = "Beach", PersistentItems = [] }],
        };
        byte[] head = Bytes("PCSS", 1);
        // The long is the timestamp as DateTime.ToBinary gives it: 638505760890000000 ticks plus
        // 2^62 for UTC. Names of items and members, types and assemblies appear as numbers into
        // the tables that follow, while keys such as Tint are written out. So Tint is an object
        // (1), no array (false), of type 1 in assembly 0, with 4 members whose names are numbers 1
        // to 4.
        byte[] body = Bytes(
            5250191779317387904L, "Resort", "", "Global", 1, "Met", 1,
            1, 0, true, 0, false, 1, 0,
            1, "Tint", (short)1, false, 1, 0, 4, 1, (short)100, (short)13, 1f, 2, (short)100, (short)13, 0.5f, 3, (short)100, (short)13, 0f, 4, (short)100, (short)13, 1f,
            1, "Holes", (short)9, 5,
            1, "IsWorn", (short)3, true,
            0);
        // Each table is a count and then its strings, and a string's number is its place from 0.
        // ID and UniqueName are both Watch and share number 0, so r, g, b and a get 1 to 4.
        byte[] assemblies = Bytes(1, "Tidewick.Engine, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null");
        byte[] types = Bytes(2, "Tidewick.Strap, Game", "Tidewick.Engine.Color");
        byte[] data = Bytes(5, "Watch", "r", "g", "b", "a");
        // The offsets count from the start of the file: 9 bytes of head (a length byte, four
        // letters, an int) and three longs of 8 make the 33 before the body.
        long first = 33 + body.Length, second = first + assemblies.Length, third = second + types.Length;
        byte[] expected = [.. head, .. Bytes(first, second, third), .. body, .. assemblies, .. types, .. data];

        byte[] written = SaveStateWriter.WriteData(state, Slot, allowAsync: false, reconcileImages: true);

        Assert.Equal(Convert.ToHexString(expected), Convert.ToHexString(written));
        // Reading and writing again must lose nothing. It also shows that names already known get
        // the same numbers a second time.
        Assert.Equal(written, SaveStateWriter.WriteData(Read(written), Slot, allowAsync: false, reconcileImages: true));

        // Names keep their numbers for the whole run, so the next file has them all.
        byte[] next = SaveStateWriter.WriteData(new SaveState(), Slot, allowAsync: false, reconcileImages: true);
        Assert.EndsWith(Convert.ToHexString([.. assemblies, .. types, .. data]), Convert.ToHexString(next));
    }

    /// <summary>
    /// Pairs a value with the bytes it must become. The leading short follows the numbers of .NET's
    /// TypeCode for simple values, and an enum counts as its int. Objects and arrays start with 1,
    /// then whether it is an array, the type and assembly numbers, and a count. Unsigned values
    /// stand as signed ones of equal size, since Bytes knows no unsigned type but byte. The decimal
    /// -1.5 is 15 with scale 1 and the sign bit, hence 0x80010000. A null string in an array is
    /// written like an empty one.
    /// </summary>
    public static TheoryData<object, object[]> Values => new()
    {
        { true, [(short)3, true] },
        { 'é', [(short)4, (byte)0xC3, (byte)0xA9] },
        { (sbyte)-2, [(short)5, (byte)0xFE] },
        { (byte)200, [(short)6, (byte)200] },
        { (short)-3, [(short)7, (short)-3] },
        { (ushort)3, [(short)8, (short)3] },
        { -4, [(short)9, -4] },
        { 4u, [(short)10, 4] },
        { -5L, [(short)11, -5L] },
        { 5ul, [(short)12, 5L] },
        { 1.5f, [(short)13, 1.5f] },
        { 2.5, [(short)14, 2.5] },
        { -1.5m, [(short)15, 15, 0, 0, unchecked((int)0x80010000)] },
        { "Käse", [(short)18, (byte)5, (byte)'K', (byte)0xC3, (byte)0xA4, (byte)'s', (byte)'e'] },
        { Mood.Merry, [(short)9, 3] },
        { new[] { 8, 9 }, [(short)1, true, 1, 0, 2, 8, 9] },
        { new byte[] { 8, 9 }, [(short)1, true, 1, 0, 2, (byte)8, (byte)9] },
        { new[] { "a", null }, [(short)1, true, 1, 0, 2, "a", ""] },
        { new[] { Mood.Merry }, [(short)1, true, 1, 0, 1, 3] },
        { new Vector3Int(1, 2, 3), [(short)1, false, 1, 0, 3, 1, (short)100, (short)9, 1, 2, (short)100, (short)9, 2, 3, (short)100, (short)9, 3] },
        { new Shell { Name = "Cone" }, [(short)1, false, 1, 0, 1, 1, (short)100, (short)18, "Cone"] },
        { new SaveableTexture(), [(short)108, -1, -1, ""] },
    };

    [Theory]
    [MemberData(nameof(Values))]
    public void EachKindOfValueHasItsForm(object value, object[] form)
    {
        byte[] file = SaveStateWriter.WriteData(Holding(value), Slot, allowAsync: false, reconcileImages: true);
        // The long at 9, just after the head, is the offset of the first table and so the end of
        // the body. The 8 bytes taken off are the zero counts of method results and scenes, which
        // leaves the value's last byte just before end.
        int end = (int)BitConverter.ToInt64(file, 9) - 8; // two empty lists follow

        Assert.Equal(Convert.ToHexString(Bytes(form)), Convert.ToHexString(file[(end - Bytes(form).Length)..end]));
    }

    [Fact]
    public void ThingsComeBackAsTheyWere()
    {
        Shell cone = new() { Name = "Cone", Secret = 1 }, fan = new() { Name = "Fan" };
        var beach = new Beach { Mood = Mood.Merry, Visitors = ["Ann", "Ben"] };
        beach.Shells.AddRange([cone, fan, cone]); // the list has room for a fourth
        var mug = new WorldItemState { ID = "Mug", PropertyItemStates = [] };
        // The mug holds itself, so it has to exist before this list can be made. The writer must
        // log the loop and drop only the field Inside; Full, which comes after it, is still saved.
        mug.PropertyItemStates = [new() { PropertyItemType = "Box", Fields = [new() { Key = "Inside", Object = mug }, new() { Key = "Full", Object = true }] }];

        object[] back = Held(Read(SaveStateWriter.WriteData(Holding(beach, new Shell[] { null, fan }, mug, 12), Slot, allowAsync: false, reconcileImages: true)));

        world.ExpectError("WorldItemState recursion detected; write aborted! WorldItemState ID: Mug");
        var read = (Beach)back[0];
        Assert.Equal(["Cone", "Fan", "Cone"], read.Shells.Select(s => s.Name));
        Assert.Equal([7, 7, 7], read.Shells.Select(s => s.Secret)); // not marked, so not saved
        Assert.Equal(Mood.Merry, read.Mood);
        Assert.True(read.Visitors.SetEquals(["Ben", "Ann"]) && read.Visitors.Contains("Ann"));
        // The null in the array is not kept as a gap: two elements go in and one comes back.
        Assert.Equal("Fan", Assert.Single((Shell[])back[1]).Name);
        Assert.Equal("Full", Assert.Single(((WorldItemState)back[2]).PropertyItemStates[0].Fields).Key);
        Assert.Equal(12, back[3]);
    }

    /// <summary>A save outlives the classes and members that it speaks of.</summary>
    [Theory]
    [InlineData("Shell")]
    [InlineData("Mood")]
    [InlineData("Visitors")]
    [InlineData("Secret")]
    public void WhatIsGoneIsReadPast(string gone)
    {
        var beach = new Beach { Visitors = ["Ann"] };
        beach.Shells.Add(new Shell { Name = "Cone" });
        object[] saved = [new Shell { Name = "Fan" }, new[] { new Shell { Name = "Fan" } }, new[] { Mood.Merry, Mood.Calm }, beach, new Exposed { Secret = 5 }, "last"];
        byte[] file = SaveStateWriter.WriteData(Holding(saved), Slot, allowAsync: false, reconcileImages: true);

        // Latin1 maps each byte to one character and back, so the binary parts survive the trip
        // through text. The new name is as long as the old, which keeps length bytes and offsets
        // valid; the file now speaks of a name that does not exist.
        string text = Encoding.Latin1.GetString(file).Replace(gone, new string('X', gone.Length));
        object[] back = Held(Read(Encoding.Latin1.GetBytes(text)));

        Assert.Equal("last", back[^1]);
        // Without Shell, the single shell and the array of shells are dropped, 6 - 2 = 4. Without
        // Mood only the array of moods goes, since the beach loses just a member. A missing member
        // drops no value, and "last" shows that the reader found its place again each time.
        Assert.Equal(gone switch { "Shell" => 4, "Mood" => 5, _ => 6 }, back.Length);
        Assert.Equal(gone == "Shell" ? 0 : 1, back.OfType<Beach>().Single().Shells.Count);
        // The field is public and its class has no attribute, so 5 is saved. When the name is
        // gone, the initializer's 4 remains.
        Assert.Equal(gone == "Secret" ? 4 : 5, back.OfType<Exposed>().Single().Secret);
    }

    public class Exposed
    {
        public int Secret = 4;
    }

    /// <summary>
    /// The cases are a missing file, which logs no fault, an empty one, nine bytes with a wrong
    /// head, and a true head whose first offset is 40 in a file of only 17 bytes.
    /// </summary>
    [Theory]
    [InlineData(null, null)]
    [InlineData(new byte[0], "This save is damaged")]
    [InlineData(new byte[] { 1, 2, 3, 4, 5, 6, 7, 8, 9 }, "Invalid file header!")]
    [InlineData(new byte[] { 4, (byte)'P', (byte)'C', (byte)'S', (byte)'S', 1, 0, 0, 0, 40, 0, 0, 0, 0, 0, 0, 0 }, "This save is damaged")]
    public void ADamagedFileGivesWayToTheOneBefore(byte[] damaged, string fault)
    {
        // Each write turns the former save into the .bak, so after three of them Third is in the
        // slot, Second behind it, and First is gone.
        foreach (string scene in (string[])["First", "Second", "Third"]) SaveStateWriter.Write(new SaveState { CurrentScene = scene }, Slot, allowAsync: false);
        Assert.Equal(["TidewickSave.bak", "TidewickSave.dat"], Directory.GetFiles(folder).Select(Path.GetFileName).Order());
        Assert.Equal("Third", ReadSlot().CurrentScene);

        if (damaged is null) File.Delete(Slot);
        else File.WriteAllBytes(Slot, damaged);

        Assert.Equal("Second", ReadSlot().CurrentScene);
        // The second read must find the earlier save as well, so falling back may not use it up.
        // One error is expected for both reads.
        Assert.Equal("Second", ReadSlot().CurrentScene);
        if (fault is not null) world.ExpectError(fault);
    }

    /// <summary>A digit more or less can be read as well as any other.</summary>
    [Fact]
    public void DamageThatCanBeReadIsFoundOut()
    {
        foreach (string scene in (string[])["First", "Second"]) SaveStateWriter.Write(new SaveState { CurrentScene = scene }, Slot, allowAsync: false);
        byte[] file = File.ReadAllBytes(Slot);
        // Turns the S into a T. Length and structure stay right, so nothing but the checksum can
        // tell.
        file[file.AsSpan().IndexOf("Second"u8)]++;
        File.WriteAllBytes(Slot, file);
        Assert.Equal("First", ReadSlot().CurrentScene);
        world.ExpectError("Its checksum is wrong");

        // Those of an earlier version have none.
        File.WriteAllBytes(Slot, file[..^8]);
        // The checksum is the last 8 bytes that Write adds; WriteData returns its bytes without
        // one. A file cut short by it must still load, here with the altered name.
        Assert.Equal("Tecond", ReadSlot().CurrentScene);
    }

    /// <summary>What a failing disk leaves of a file can end in zeros, and where they begin is chance.</summary>
    [Fact]
    public void AnEndOfZerosIsFoundOut()
    {
        WorldItemState[] shells = [.. Enumerable.Range(0, 60).Select(static i => new WorldItemState { ID = $"Shell{i}", PropertyItemStates = [] })];
        foreach (string scene in (string[])["First", "Second"])
            SaveStateWriter.Write(new SaveState { CurrentScene = scene, GlobalPersistentItems = shells }, Slot, allowAsync: false);
        byte[] file = File.ReadAllBytes(Slot), before = File.ReadAllBytes(Path.ChangeExtension(Slot, "bak"));
        // Goes up by one to 20, which covers the 8 bytes of the checksum and the end of the last
        // table one by one, then in steps of 37. From 8 on the checksum is all zeros, and that
        // must not pass for a file that has none. The clearing adds up in the same array, as each
        // round only reaches further back.
        for (int zeros = 1; zeros < file.Length; zeros += zeros < 20 ? 1 : 37)
        {
            file.AsSpan(file.Length - zeros).Clear();
            File.WriteAllBytes(Slot, file);
            // Both files are put back each round, so that no round depends on what the last read
            // left on the disk.
            File.WriteAllBytes(Path.ChangeExtension(Slot, "bak"), before);
            Assert.Equal("First", ReadSlot().CurrentScene);
            world.ExpectError("");
        }
    }

    [Fact]
    public void AFullDiskLeavesTheSaveAsItWas()
    {
        // A Linux device on which each write fails for lack of space. Where it does not exist, the
        // test passes without checking anything.
        if (!File.Exists("/dev/full")) return;

        SaveStateWriter.Write(new SaveState { CurrentScene = "First" }, Slot, allowAsync: false);
        // Write fills the .tmp file before it touches the slot, so the link makes it fail while
        // First is still in place. The third write can only succeed if the link is out of the way
        // by then.
        File.CreateSymbolicLink(Path.ChangeExtension(Slot, "tmp"), "/dev/full");

        Assert.Throws<IOException>(() => SaveStateWriter.Write(new SaveState { CurrentScene = "Second" }, Slot, allowAsync: false));
        Assert.Equal("First", ReadSlot().CurrentScene);

        SaveStateWriter.Write(new SaveState { CurrentScene = "Third" }, Slot, allowAsync: false);
        Assert.Equal("Third", ReadSlot().CurrentScene);
    }

    /// <summary>Whatever is in a file, reading it ends, and with a fault that can be caught.</summary>
    [Fact]
    public void NoDamageGoesFurtherThanTheFile()
    {
        var beach = new Beach { Visitors = ["Ann"] };
        beach.Shells.Add(new Shell { Name = "Cone" });
        byte[] file = SaveStateWriter.WriteData(Holding(beach, new[] { Mood.Merry }, 1.5m, new Vector3(1, 2, 3)), Slot, allowAsync: false, reconcileImages: true);
        var random = new Random(5);
        int faults = Log.ErrorCount;
        for (int i = 0; i < 3000; i++)
        {
            byte[] damaged = [.. file];
            // Changes one to five bytes, as the upper bound of Next is exclusive. The fixed seed
            // repeats the same damage on each run.
            for (int hits = random.Next(1, 6); hits > 0; hits--) damaged[random.Next(damaged.Length)] = (byte)random.Next(256);
            // Record.Exception gives null if the read succeeds, which passes too. Any exception
            // but running out of memory will do.
            Assert.IsNotType<OutOfMemoryException>(Record.Exception(() => Read(damaged)));
        }
        // The count from before the loop becomes the number of errors logged since, and each is
        // claimed once.
        for (faults = Log.ErrorCount - faults; faults > 0; faults--) world.ExpectError("");
    }

    /// <summary>Each thing claims that thousands follow in it, and so does the first of them.</summary>
    [Fact]
    public void AFileTakesNoMoreMemoryThanItFills()
    {
        const int depth = 1000, claimed = 10000;
        // A thing is 11 bytes: type 0, a claim of 10000 properties, an empty key, and the code
        // that says another thing follows as the value.
        byte[] head = Bytes("PCSS", 1), item = Bytes(0L, "", "", "", 0, 1, 0, false, 0, false, 1), thing = Bytes(0, claimed, "", (short)SaveStateTypeCode.PropertyItemState);
        long names = head.Length + (3 * sizeof(long)) + item.Length + (depth * thing.Length) + claimed;
        // The 10000 bytes of 255 make even the innermost claim smaller than what is left of the
        // file, so comparing the two does not expose it. The 12 zeros are three empty tables, to
        // which the offsets point.
        byte[] file = [.. head, .. Bytes(names, names + 4, names + 8), .. item, .. Enumerable.Repeat(thing, depth).SelectMany(static t => t), .. Enumerable.Repeat((byte)255, claimed), .. new byte[12]];

        long before = GC.GetAllocatedBytesForCurrentThread();
        Assert.NotNull(Record.Exception(() => Read(file)));
        // Making room for each claim at once would take 1000 × 10000 references of 8 bytes, about
        // 80 MB, against the 10 MB allowed. Only this thread's allocations are counted.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 10 << 20);
    }

    /// <summary>
    /// Goes by the path and may fall back to the .bak, unlike Read, which takes the bytes as given
    /// and lets their faults reach the caller.
    /// </summary>
    private SaveState ReadSlot() => SaveStateReader.Read(Slot, loadImages: true, lightVersion: false, default);

    /// <summary>Parts of one file, in order.</summary>
    private static byte[] Bytes(params object[] parts) => [.. parts.SelectMany(static part => part switch
    {
        bool x => [x ? (byte)1 : (byte)0],
        byte x => [x],
        short x => BitConverter.GetBytes(x),
        int x => BitConverter.GetBytes(x),
        long x => BitConverter.GetBytes(x),
        float x => BitConverter.GetBytes(x),
        double x => BitConverter.GetBytes(x),
        string x => [(byte)Encoding.UTF8.GetByteCount(x), .. Encoding.UTF8.GetBytes(x)],
        _ => throw new ArgumentException(part.GetType().Name),
    })];

    /// <summary>
    /// The values become fields with the keys 0, 1, 2 and so on. Box takes number 0 among both
    /// names and types, so those of the values start at 1, as the forms in Values expect.
    /// </summary>
    private static SaveState Holding(params object[] values) => new()
    {
        GlobalPersistentItems = [new() { ID = "Box", UniqueName = "Box", PropertyItemStates = [new()
        {
            PropertyItemType = "Box",
            Fields = [.. values.Select(static (v, i) => new ObjectWithKey { Key = $"{i}", Object = v })],
        }] }],
    };

    /// <summary>
    /// Fits only states shaped by Holding. Values that the reader dropped are missing here, so
    /// later ones move up.
    /// </summary>
    private static object[] Held(SaveState state) => [.. state.GlobalPersistentItems[0].PropertyItemStates[0].Fields.Select(static f => f.Object)];
    private SaveState Read(byte[] file) => SaveStateReader.ReadData(file, Slot, loadImages: true, lightVersion: false, default);
}
