/*
 * Builds a saved game in memory, then swaps it into its slot by way of a draft file. WriteInSteps
 * drives WriteParts, which goes through the world record by record; the record methods answer
 * whether they wrote anything, and lists count only those that did. Names become numbers on the
 * way, so the name lists come last and the header is completed after them. With allowAsync a
 * background task writes the draft, and Waiting holds it until CommitIfReady or Finish moves it
 * into place. WriteItem and WriteData go through the same records but return the bytes.
 */
using System.Collections;
using System.Runtime.CompilerServices;

namespace QuillfenVR.Saving;

/// <summary>Writes a saved game as one file: a short header, the world, and three lists of names, to which the world refers by number.</summary>
/// <remarks>All numbers are little-endian. A list stands behind its count, a text behind its length in bytes.</remarks>
public sealed class SaveStateWriter
{
    /// <summary>
    /// 64 &lt;&lt; 10 is 65,536 bytes. It is checked only between whole things, so one large thing
    /// can make a step longer.
    /// </summary>
    private const int BytesInAFrame = 64 << 10;

    // A name keeps its number for the whole run.
    private static readonly PerWorld<(Names Assemblies, Names Types, Names Data)> Lists = new(static () => (new(), new(), new()));

    /// <summary>The file whose draft or pictures are on their way to the disk.</summary>
    private static readonly PerWorld<(string Path, Task Draft)> Waiting = new();

    /// <summary>
    /// Its stream must be able to seek: counts, offsets and withdrawn records all depend on moving
    /// the position back.
    /// </summary>
    private readonly BinaryWriter file;
    private readonly string folder;
    private readonly bool allowAsync;
    /// <summary>
    /// The items being written at this moment, each inside another. They are compared by reference,
    /// so two different items with equal content are no recursion.
    /// </summary>
    private readonly HashSet<WorldItemState> open = new(ReferenceEqualityComparer.Instance);
    private readonly (Names Assemblies, Names Types, Names Data) names = Lists.Value;
    /// <summary>
    /// Kept so that WriteParts can record them in the ledger a second time at the end.
    /// </summary>
    private readonly List<SaveableTexture> pictures = [];
    /// <summary>
    /// Holds for everything below the current value; WriteObject sets it and restores it.
    /// </summary>
    private bool skipsPictures;

    private SaveStateWriter(Stream stream, string path, bool allowAsync) =>
        (file, folder, this.allowAsync) = (new BinaryWriter(stream), Path.GetDirectoryName(path), allowAsync);

    /// <summary>Replaces the slot's file, once the new one and all its pictures are on the disk. The old one stays beside it.</summary>
    /// <param name="allowAsync">All may reach the disk later, and the save takes effect then.</param>
    public static void Write(SaveState state, string path, bool allowAsync)
    {
        for (var steps = WriteInSteps(state, path, allowAsync); steps.MoveNext();) { }
    }

    /// <summary>Writes in steps that are short enough for a frame. Nothing may change between them.</summary>
    public static IEnumerator WriteInSteps(SaveState state, string path, bool allowAsync)
    {
        // Waiting has room for one path only, so a save to another path must be in its place
        // first. A save to the same path may overtake the last one, whose draft it overwrites.
        if (!allowAsync || Waiting.Value.Path != path) Finish();
        SaveStateDiskImageLedger.Open(path);
        var stream = new MemoryStream();
        long written = 0;
        foreach (var _ in new SaveStateWriter(stream, path, allowAsync).WriteParts(state))
        {
            // Most things are small, so several share a frame: after things of 30, 30 and 10 KiB
            // the third passes the limit and ends the step.
            if (stream.Position - written < BytesInAFrame) continue;

            written = stream.Position;
            yield return null;
        }
        byte[] data = stream.ToArray();
        if (allowAsync)
        {
            var before = Waiting.Value.Draft ?? Task.CompletedTask;
            // Chained behind the earlier draft, because both write the same draft file and the
            // newer must come last. It runs even if the earlier one failed. The task uses only the
            // finished bytes, not the world, which may change again by then.
            Waiting.Value = (path, before.ContinueWith(_ => WriteDraft(), TaskScheduler.Default));
            yield break;
        }
        WriteDraft();
        // The draft is already written here, so a completed task stands for it and Finish takes
        // the same way to the commit as a later save.
        Waiting.Value = (path, Task.CompletedTask);
        Finish();

        void WriteDraft() => SafeFile.WriteThrough(DraftOf(path), SaveFileSeal.Put(data));
    }

    /// <summary>Puts the last save into its place if nothing of it is on its way any more. To be called each frame.</summary>
    public static void CommitIfReady()
    {
        // The draft names its pictures by path, so it may take its place only when both it and
        // they are on the disk.
        if (Waiting.Value is not ({ } path, { IsCompleted: true } draft) || SaveStateDiskImageLedger.IsWaiting) return;

        // Cleared before the outcome is known: a failed draft is not tried again, but a new save
        // is requested below.
        Waiting.Value = default;
        if (draft.Exception is { } fault) Log.Error($"Save write failed! Exception: {fault.InnerException}");
        else if (CommitSaveFile(DraftOf(path), path))
        {
            SaveStateDiskImageLedger.Reconcile(); // only a file in its place can do without the old one's pictures
            return;
        }
        SaveStateManager.Instance?.RequestSaveNextTeleport();
    }

    /// <summary>Doesn't return before the last save is in its place.</summary>
    public static void Finish()
    {
        if (Waiting.Value.Draft is not { } draft) return;

        // CommitIfReady does nothing while the ledger is waiting, so the pictures must be written
        // out before it is called.
        SaveStateDiskImageLedger.WriteNow();
        ((IAsyncResult)draft).AsyncWaitHandle.WaitOne();
        // Waiting on the handle doesn't throw if the draft failed, as Task.Wait would. The fault
        // is left for CommitIfReady to log.
        CommitIfReady();
    }

    /// <summary>One item without its pictures, so that it stays what it is now.</summary>
    internal static byte[] WriteItem(WorldItemState item)
    {
        var stream = new MemoryStream();
        // The path is empty because no picture file is saved or copied while skipsPictures is set.
        new SaveStateWriter(stream, "", allowAsync: false) { skipsPictures = true }.Write(new SaveState { GlobalPersistentItems = [item] });
        return stream.ToArray();
    }

    /// <summary>
    /// In the same folder as the save, so the final move is a rename: "slot1.dat" has the draft
    /// "slot1.tmp".
    /// </summary>
    private static string DraftOf(string path) => Path.ChangeExtension(path, "tmp");

    /// <summary>The file's content. The path tells where its pictures go.</summary>
    public static byte[] WriteData(SaveState state, string path, bool allowAsync, bool reconcileImages)
    {
        var stream = new MemoryStream();
        WriteStream(stream, state, path, allowAsync, reconcileImages);
        // A MemoryStream still gives its bytes after WriteStream has closed it.
        return stream.ToArray();
    }

    /// <summary>Writes a save into a stream, which is closed afterwards.</summary>
    public static void WriteStream(Stream stream, SaveState state, string path, bool allowAsync, bool reconcileImages)
    {
        SaveStateDiskImageLedger.Open(path);
        using (stream) new SaveStateWriter(stream, path, allowAsync).Write(state);
        if (reconcileImages) SaveStateDiskImageLedger.Reconcile();
    }

    /// <summary>Puts a complete file into the place of the last one, of which a copy stays. At no moment is there none.</summary>
    public static bool CommitSaveFile(string tempSavePath, string savePath)
    {
        string backup = Path.ChangeExtension(savePath, "bak");
        // File.Copy refuses to overwrite, so the old backup must go first. A backup that doesn't
        // exist is no error for File.Delete.
        Try(() => File.Delete(backup), fault => $"Failed to remove previous save file backup! File: {backup}; Exception: {fault}");
        if (File.Exists(savePath))
            Try(() => File.Copy(savePath, backup), fault => $"Failed backup existing save file! File: {savePath}; Backup: {backup}; Exception: {fault}");
        // Only this step decides the result. A failed backup is logged, but doesn't keep the new
        // save from its place.
        return Try(() => File.Move(tempSavePath, savePath, overwrite: true),
            fault => $"Failed move temporary save write file into place! File: {tempSavePath}; Save: {savePath} Exception: {fault}");

        // Catches only what the disk or missing rights cause; other exceptions go on to the
        // caller.
        static bool Try(Action step, Func<Exception, string> message)
        {
            try
            {
                step();
                return true;
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                Log.Error(message(fault));
                return false;
            }
        }
    }

    // ---- the file ----

    private void Write(SaveState state)
    {
        foreach (var _ in WriteParts(state)) { }
    }

    /// <summary>Comes back after each thing of a scene.</summary>
    private IEnumerable<WorldItemState> WriteParts(SaveState state)
    {
        file.Write(SaveStateFileData.FileTag);
        file.Write(SaveStateFileData.FileVersion);
        // The tag takes 5 bytes, one for its length and four letters, and the version 4. In a
        // fresh stream the offsets thus start at 9 and the world at 33.
        long placeOfOffsets = file.BaseStream.Position;
        for (int i = 0; i < 3; i++) file.Write(0L);

        file.Write(state.Timestamp.ToBinary());
        WriteText(state.CurrentScene);
        WriteText(state.CurrentTeleportZone);
        // A missing list is written as an empty one. Write would leave out null entirely, and what
        // follows would be read in its place.
        Write(state.GlobalBrainVariableList ?? new());
        WriteList(state.GlobalPersistentItems, Write);
        long startOfScenes = file.BaseStream.Position;
        // A placeholder, since scenes without data are left out and the number is known only after
        // the loop. WriteList can't be used here, as the loop has to yield.
        file.Write(0);
        int scenes = 0;
        foreach (var scene in state.SceneStates ?? [])
        {
            if (!scene.HasData()) continue;

            scenes++;
            WriteText(scene.SceneName);
            long startOfItems = file.BaseStream.Position;
            file.Write(0);
            int items = 0;
            foreach (var item in scene.PersistentItems ?? [])
            {
                if (Write(item)) items++;
                yield return item;
            }
            Amend(startOfItems, items);
            WriteList(scene.BrainInstanceStates, Write);
        }
        Amend(startOfScenes, scenes);
        foreach (var picture in pictures) SaveStateDiskImageLedger.RecordWrite(picture); // anew: the save before may have reached the disk meanwhile

        // Only now are the lists complete, since writing the world adds names to them. They can
        // also hold names from earlier saves, which keep the numbers valid.
        long[] offsets = [WriteNames(names.Assemblies), WriteNames(names.Types), WriteNames(names.Data)];
        file.BaseStream.SetLength(file.BaseStream.Position); // what was taken back may have reached further
        file.BaseStream.Position = placeOfOffsets;
        foreach (long offset in offsets) file.Write(offset);
    }

    /// <summary>
    /// Returns where the list starts, counted from the start of the stream.
    /// </summary>
    private long WriteNames(Names list)
    {
        long offset = file.BaseStream.Position;
        file.Write(list.All.Count);
        foreach (string name in list.All) file.Write(name);
        return offset;
    }

    /// <summary>
    /// BinaryWriter throws on a null text, so null is stored as an empty one and can't be told from
    /// it later.
    /// </summary>
    private void WriteText(string text) => file.Write(text ?? "");

    /// <summary>Writes the elements that have anything to write, and how many those were.</summary>
    private void WriteList<T>(IReadOnlyCollection<T> list, Func<T, bool> write)
    {
        long start = file.BaseStream.Position;
        file.Write(0);
        int count = 0;
        // An element that answers false must leave the position where it was, or the next one
        // would be misplaced. Of three elements with an empty second, two are written and the
        // count is 2.
        foreach (var element in list ?? [])
            if (write(element)) count++;
        Amend(start, count);
    }

    /// <summary>
    /// Overwrites the four bytes of an earlier placeholder and returns to the end, so writing goes
    /// on as before.
    /// </summary>
    private void Amend(long place, int number)
    {
        long end = file.BaseStream.Position;
        file.BaseStream.Position = place;
        file.Write(number);
        file.BaseStream.Position = end;
    }

    /// <summary>Takes back what was written since, if the rest had nothing to write.</summary>
    private bool KeepIf(bool written, long start)
    {
        // Only the position moves. The old bytes remain until they are overwritten or cut off at
        // the end of WriteParts.
        if (!written) file.BaseStream.Position = start;
        return written;
    }

    // ---- records ----

    private bool Write(BrainVariableListState list)
    {
        if (list is null) return false;

        WriteText(list.ListID);
        WriteList(list.Variables, Write);
        return true;
    }

    private bool Write(BrainVariableState variable)
    {
        if (!variable.HasData()) return false;

        file.Write(variable.ID);
        file.Write(variable.IntValue);
        return true;
    }

    private bool Write(WorldItemState item)
    {
        if (!item.HasData()) return false;

        // An item that contains itself would never end. It is refused before its first byte, so
        // the list around it simply doesn't count it.
        if (!open.Add(item))
        {
            Log.Error($"WorldItemState recursion detected; write aborted! WorldItemState ID: {item.ID}, in {string.Join(" > ", open.Select(static i => i.ID))}");
            return false;
        }
        file.Write(names.Data.NumberOf(item.ID));
        file.Write(item.IsUnique);
        file.Write(names.Data.NumberOf(item.UniqueName));
        file.Write(item.RepresentsItemInstance);
        WriteList(item.PropertyItemStates, Write);
        // The same item may appear again elsewhere, only not inside itself; it is then written in
        // full once more.
        open.Remove(item);
        return true;
    }

    private bool Write(PropertyItemState behaviour)
    {
        if (!behaviour.HasData()) return false;

        file.Write(names.Types.NumberOf(behaviour.PropertyItemType));
        WriteList(behaviour.Properties, Write);
        WriteList(behaviour.Fields, Write);
        WriteList(behaviour.MethodResults, Write);
        return true;
    }

    private bool Write(ObjectWithKey entry)
    {
        if (!entry.HasData()) return false;

        long start = file.BaseStream.Position;
        file.Write(entry.Key);
        // The key stands before the object, and whether the object has anything to write shows
        // only afterwards.
        return KeepIf(WriteObject(entry.Object), start);
    }

    private bool Write(BrainInstanceState brain)
    {
        if (!brain.HasData()) return false;

        file.Write(brain.InstanceObjectName);
        WriteList(brain.ContainedDatasLocalVariableStates, Write);
        return true;
    }

    // ---- any value ----

    private bool WriteObject(object value)
    {
        // Nested values come back here. Nesting that is too deep ends in an exception, which can
        // be caught, unlike a stack overflow.
        RuntimeHelpers.EnsureSufficientExecutionStack();
        var type = value.GetType();
        // An enumeration has the code of its underlying number, and an array has Object. An int[]
        // thus has code 1 here and elementCode 9.
        var code = SaveStateTypeCache.GetTypeCode(type);
        var element = value is Array ? type.GetElementType() : type;
        var elementCode = SaveStateTypeCache.GetTypeCode(element);
        var members = SaveStateTypeCache.GetTypeData(element);
        if (elementCode == SaveStateTypeCode.Object && !members.IsPlain)
        {
            Log.Error($"A {type} can't be saved: there are plain objects, values, assets, lists and arrays of these");
            return false;
        }
        file.Write((short)code);
        if (code is SaveStateTypeCode.Object or SaveStateTypeCode.ResourceReference)
        {
            // Elements carry no code or type of their own, so the head names the element type
            // once. An int[3] takes 27 bytes: 2 for the code, 1 for the flag, 4 each for type,
            // assembly and count, and 12 for the numbers.
            file.Write(value is Array);
            file.Write(names.Types.NumberOf(element.FullName));
            file.Write(names.Assemblies.NumberOf(element.Assembly.FullName));
        }
        bool skippedBefore = skipsPictures;
        // Added to what already holds, so a class inside can't switch pictures on again.
        skipsPictures |= members.IgnoreSaveableTextures;
        try
        {
            if (value is not Array array) return WriteObjectData(value, type, code);

            // The layout is the one WriteList would give, a count and then the bytes, but without
            // boxing each.
            if (array is byte[] bytes)
            {
                file.Write(bytes.Length);
                file.Write(bytes);
            }
            else WriteList([.. array.Cast<object>()], e => WriteObjectData(e, element, elementCode));
            return true;
        }
        finally
        {
            skipsPictures = skippedBefore;
        }
    }

    /// <summary>
    /// False means that nothing was written here. The code and names before it are then withdrawn
    /// by the caller's KeepIf.
    /// </summary>
    private bool WriteObjectData(object value, Type type, SaveStateTypeCode code)
    {
        // There is nothing between two elements that could stand for none. Texts have an empty one.
        if (value is null && code != SaveStateTypeCode.String) return false;

        switch (code)
        {
            case SaveStateTypeCode.Object: return WriteMembers(value, SaveStateTypeCache.GetTypeData(type));
            case SaveStateTypeCode.Boolean: file.Write((bool)value); break;
            case SaveStateTypeCode.Char: file.Write((char)value); break;
            case SaveStateTypeCode.SByte: file.Write((sbyte)value); break;
            case SaveStateTypeCode.Byte: file.Write((byte)value); break;
            case SaveStateTypeCode.Int16: file.Write((short)value); break;
            case SaveStateTypeCode.UInt16: file.Write((ushort)value); break;
            case SaveStateTypeCode.Int32: file.Write((int)value); break;
            case SaveStateTypeCode.UInt32: file.Write((uint)value); break;
            case SaveStateTypeCode.Int64: file.Write((long)value); break;
            case SaveStateTypeCode.UInt64: file.Write((ulong)value); break;
            case SaveStateTypeCode.Single: file.Write((float)value); break;
            case SaveStateTypeCode.Double: file.Write((double)value); break;
            case SaveStateTypeCode.Decimal: file.Write((decimal)value); break;
            case SaveStateTypeCode.DateTime: file.Write(((DateTime)value).ToBinary()); break;
            case SaveStateTypeCode.String: WriteText((string)value); break;
            case SaveStateTypeCode.BrainVariableListState: return Write((BrainVariableListState)value);
            case SaveStateTypeCode.BrainVariableState: return Write((BrainVariableState)value);
            case SaveStateTypeCode.WorldItemState: return Write((WorldItemState)value);
            case SaveStateTypeCode.PropertyItemState: return Write((PropertyItemState)value);
            case SaveStateTypeCode.ObjectWithKey: return Write((ObjectWithKey)value);
            case SaveStateTypeCode.SaveableTexture: Write((SaveableTexture)value); break;
            case SaveStateTypeCode.ResourceReference:
                // A dead asset counts as null: it is left out of an array, and a member holding it
                // isn't written.
                if (!EngineObject.IsAlive(value)) return false;

                file.Write(((Asset)value).Name);
                break;
            default:
                Log.Error($"Unsupported TypeCode encountered during save! Type Code: {code}");
                break;
        }
        return true;
    }

    private bool WriteMembers(object thing, SaveStateTypeInfo type)
    {
        List<(string Name, SaveStateTypeCode Kind, object Value)> members = [];
        // A set is stored as if it had one field, an array of its elements.
        if (type.IsSet) members.Add(("_items", SaveStateTypeCode.Field, Elements((IEnumerable)thing)));
        else
        {
            foreach (var field in type.FieldInfo) members.Add((field.Name, SaveStateTypeCode.Field, field.GetValue(thing)));
            foreach (var property in type.PropertyInfo) members.Add((property.Name, SaveStateTypeCode.Property, property.GetValue(thing)));
        }
        WriteList(members, m =>
        {
            if (m.Value is null) return false;

            long start = file.BaseStream.Position;
            file.Write(names.Data.NumberOf(m.Name));
            file.Write((short)m.Kind);
            // Name and kind are already written when the value turns out to have nothing, so all
            // of it is withdrawn.
            return KeepIf(WriteObject(m.Value), start);
        });
        // True even with no members written: an empty object is still an object, unlike null.
        return true;
    }

    private static Array Elements(IEnumerable set)
    {
        object[] elements = [.. set.Cast<object>()];
        // WriteObject takes the element type from the array. A HashSet<int> must therefore become
        // an int[], not an object[].
        var array = Array.CreateInstance(set.GetType().GetGenericArguments()[0], elements.Length);
        elements.CopyTo(array, 0);
        return array;
    }

    /// <summary>Saves the picture to a file of its own, and here where that is.</summary>
    private void Write(SaveableTexture picture)
    {
        // Three cases: pixels in memory are saved, a picture with DataRewriteOnly has its file
        // copied, and any other is written as -1, -1 and an empty path. While pictures are
        // skipped, the second kind still has its size and path written, but no file is copied.
        bool isPresent = !skipsPictures && picture.HasPixels, isKnown = isPresent || picture.DataRewriteOnly;
        if (isPresent) picture.Save(folder, allowAsync);
        else if (isKnown && !skipsPictures) picture.CopyFileTo(folder);
        if (isKnown)
        {
            pictures.Add(picture);
            SaveStateDiskImageLedger.RecordWrite(picture);
        }
        file.Write(isKnown ? picture.Width : -1);
        file.Write(isKnown ? picture.Height : -1);
        string tags = picture.Tags == TextureTags.None
            ? ""
            : $"{SaveableTexture.TextureTagsStartMarker}{(int)picture.Tags}{SaveableTexture.TextureTagsEndMarker}";
        WriteText(isKnown ? picture.SavePath + tags : "");
    }

    /// <summary>Names in the order in which they were first used.</summary>
    private sealed class Names
    {
        private readonly Dictionary<string, int> numbers = new(50);

        public List<string> All { get; } = new(50);

        public int NumberOf(string name)
        {
            name ??= "";
            if (numbers.TryGetValue(name, out int known)) return known;

            All.Add(name);
            // The number is the index in All, so the first name gets 0. Names are only ever
            // appended, which keeps numbers already written valid.
            return numbers[name] = All.Count - 1;
        }
    }
}
