/*
 * Turns the bytes of a saved game back into a SaveState. Read tries the file and then its backup,
 * opens the seal and hands the content to ReadSaveState, which takes the header, then the name
 * tables at the end, then the world between them. Records have fixed methods, while the values of
 * saved behaviours go through ReadObject, which finds their classes by way of the name tables. One
 * stream position moves through it all, so a value must be read in full even when it is then
 * dropped. An instance serves one stream and keeps its progress in fields.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace QuillfenVR.Saving;

/// <summary>Reads what <see cref="SaveStateWriter"/> wrote, also when classes and members have come and gone since.</summary>
public sealed class SaveStateReader
{
    private const int LongestUnread = 16; // elements for which there is room before they are read

    private readonly BinaryReader file;
    private readonly string folder;
    private readonly SaveableTextureTagsFilter textureTagsFilter;
    /// <summary>
    /// Also remembers the classes that were not found, as null, so each pair of numbers is looked
    /// up once.
    /// </summary>
    private readonly Dictionary<(int Type, int Assembly), Type> types = [];
    /// <summary>
    /// Empty until ReadSaveState has filled them; records refer to them by position.
    /// </summary>
    private string[] assemblyNames = [], typeNames = [], dataNames = [];
    /// <summary>
    /// loadImages can be switched off for the inside of one object. While isGuessing, no asset or
    /// picture is loaded, and bytes that make no sense throw instead of being logged.
    /// </summary>
    private bool loadImages, isGuessing;

    private SaveStateReader(Stream stream, string path, bool loadImages, SaveableTextureTagsFilter textureTagsFilter) =>
        (file, folder, this.loadImages, this.textureTagsFilter) = (new BinaryReader(stream), Path.GetDirectoryName(path), loadImages, textureTagsFilter);

    /// <summary>The saved game in a file; an empty one when there is none yet. A damaged file is put aside, and the one before it takes its place.</summary>
    /// <param name="lightVersion">Leaves out the scenes.</param>
    public static SaveState Read(string path, bool loadImages, bool lightVersion, SaveableTextureTagsFilter textureTagsFilter)
    {
        SaveStateWriter.Finish();
        string backup = Path.ChangeExtension(path, "bak");
        // Keeps the first fault only, which is that of the main file if there is one.
        Exception damage = null;
        foreach (string from in (string[])[path, backup])
        {
            if (!File.Exists(from)) continue;

            try
            {
                byte[] data = SaveFileSeal.Open(File.ReadAllBytes(from));
                // The main path is passed for the backup as well, since only the folder of the
                // pictures is taken from it. Null, for a wrong header, leads on to the backup just
                // as an exception does.
                if (Read(new MemoryStream(data), path, loadImages, lightVersion, textureTagsFilter) is { } state)
                {
                    // Only now, when the backup has been read through, does it take the place of
                    // the main file.
                    if (from == backup) PutAside(path, backup);
                    // Without images, this read has neither opened the ledger nor recorded
                    // pictures in it, so it gives no ground for deleting any.
                    if (loadImages) SaveStateDiskImageLedger.DeleteStrays(Path.GetDirectoryName(path));
                    return state;
                }
                damage ??= new InvalidDataException("This is no saved game.");
            }
            catch (Exception fault)
            {
                Log.Error($"This save is damaged: {from}; {fault.Message}");
                damage ??= fault;
            }
        }
        // No fault means that neither file exists, which is a new game and not an error.
        if (damage is null) return new SaveState();

        PutAside(path, null);
        throw new InvalidDataException("There is no save left that can be read.", damage);
    }

    /// <summary>Keeps a damaged file for those who might mend it. What was read is safe without that, so a full disk doesn't matter.</summary>
    private static void PutAside(string path, string backup)
    {
        try
        {
            // An earlier damaged file is replaced. If this move fails, the next one is skipped,
            // and the backup stays where it is.
            if (File.Exists(path)) File.Move(path, Path.ChangeExtension(path, "damaged"), overwrite: true);
            if (backup is not null) File.Move(backup, path);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The damaged save can't be put aside: {fault.Message}");
        }
    }

    /// <summary>What <see cref="SaveStateWriter.WriteItem"/> wrote.</summary>
    internal static WorldItemState ReadItem(byte[] data) =>
        new SaveStateReader(new MemoryStream(data), "", loadImages: false, default).ReadSaveState(lightVersion: true).GlobalPersistentItems[0];

    /// <summary>
    /// Null, or fewer than two bytes, gives an empty saved game without a look at the header.
    /// </summary>
    public static SaveState ReadData(byte[] data, string path, bool loadImages, bool lightVersion, SaveableTextureTagsFilter textureTagsFilter) =>
        data is { Length: > 1 } ? ReadStream(new MemoryStream(data), path, loadImages, lightVersion, textureTagsFilter) : new SaveState();

    /// <summary>Closes the stream.</summary>
    public static SaveState ReadStream(Stream stream, string path, bool loadImages, bool lightVersion, SaveableTextureTagsFilter textureTagsFilter) =>
        Read(stream, path, loadImages, lightVersion, textureTagsFilter) ?? new SaveState();

    private static SaveState Read(Stream stream, string path, bool loadImages, bool lightVersion, SaveableTextureTagsFilter textureTagsFilter)
    {
        using (stream)
        {
            // The ledger has to be open before the first picture is read, because
            // ReadSaveableTexture records in it.
            if (loadImages) SaveStateDiskImageLedger.Open(path);
            return new SaveStateReader(stream, path, loadImages, textureTagsFilter).ReadSaveState(lightVersion);
        }
    }

    // ---- the file ----

    /// <summary>Null if this is no saved game, or one of a later version.</summary>
    private SaveState ReadSaveState(bool lightVersion)
    {
        // The version is read only if the tag is right. What null means is up to the caller: Read
        // with a path goes on to the backup, ReadStream returns an empty game.
        if (file.ReadString() != SaveStateFileData.FileTag || file.ReadInt32() is < 1 or > SaveStateFileData.FileVersion)
        {
            Log.Error("Failed to read save file. Invalid file header!");
            return null;
        }
        // The file is laid out as tag, version, these three positions, the world, and then the
        // three tables of names.
        long namesBegin = file.ReadInt64(), typeNamesBegin = file.ReadInt64(), dataNamesBegin = file.ReadInt64();
        long worldBegins = file.BaseStream.Position;
        // The names come last in the file but are needed first, as items and classes in the world
        // are mere numbers into them.
        assemblyNames = ReadNames(namesBegin);
        typeNames = ReadNames(typeNamesBegin);
        dataNames = ReadNames(dataNamesBegin);
        // The data names are the last table, so a file that goes on after them is noticed before
        // any of the world is read.
        if (file.BaseStream.Position != file.BaseStream.Length) throw new InvalidDataException("Its last names don't end where it does.");

        file.BaseStream.Position = worldBegins;

        // Initializers run from top to bottom, and so does the reading: the order of these lines
        // is the format of the file. The same holds for the records below.
        var state = new SaveState
        {
            Timestamp = DateTime.FromBinary(file.ReadInt64()),
            CurrentScene = file.ReadString(),
            CurrentTeleportZone = file.ReadString(),
            GlobalBrainVariableList = ReadBrainVariableList(),
            GlobalPersistentItems = ReadList(ReadWorldItem),
        };
        // The scenes are still unread here, so the check of where the world ends has to be left to
        // a full read.
        if (lightVersion) return state;

        state.SceneStates = ReadList(ReadScene);
        if (file.BaseStream.Position != namesBegin) throw new InvalidDataException("The saved world doesn't end where it should.");
        return state;
    }

    private string[] ReadNames(long begin)
    {
        file.BaseStream.Position = begin;
        return ReadList(file.ReadString);
    }

    /// <summary>A number of things that follow, each of at least a byte.</summary>
    private int ReadCount()
    {
        // With 10 bytes left, a count of 11 or of -1 throws; 10 is let through, though it may
        // still prove too many.
        int count = file.ReadInt32();
        return count >= 0 && count <= file.BaseStream.Length - file.BaseStream.Position
            ? count
            : throw new InvalidDataException($"{count} things can't follow here.");
    }

    /// <summary>Takes memory only for what comes: in a damaged file, each of a thousand lists within lists may claim to fill it.</summary>
    private T[] ReadList<T>(Func<T> read)
    {
        int count = ReadCount();
        // A count of 1000 makes room for 16 at first, and the list grows only as elements are
        // really read.
        var list = new List<T>(Math.Min(count, LongestUnread));
        while (list.Count < count) list.Add(read());
        return [.. list];
    }

    /// <summary>
    /// A number outside the table, such as -1, gives null instead of an exception.
    /// </summary>
    private static string NameAt(string[] names, int number) => number >= 0 && number < names.Length ? names[number] : null;

    // ---- records: their fields stand in the order in which they were written ----

    private BrainVariableListState ReadBrainVariableList() => new() { ListID = file.ReadString(), Variables = ReadList(ReadBrainVariable) };
    private BrainVariableState ReadBrainVariable() => new() { ID = file.ReadString(), IntValue = file.ReadInt32() };

    private WorldItemState ReadWorldItem() => new()
    {
        ID = NameAt(dataNames, file.ReadInt32()),
        IsUnique = file.ReadBoolean(),
        UniqueName = NameAt(dataNames, file.ReadInt32()),
        RepresentsItemInstance = file.ReadBoolean(),
        PropertyItemStates = ReadList(ReadPropertyItem),
    };

    private PropertyItemState ReadPropertyItem() => new()
    {
        PropertyItemType = NameAt(typeNames, file.ReadInt32()) ?? "",
        Properties = ReadEntries(),
        Fields = ReadEntries(),
        MethodResults = ReadEntries(),
    };

    /// <summary>Without those that can't be read any more: their members keep what they have.</summary>
    private ObjectWithKey[] ReadEntries() => Array.FindAll(ReadList(ReadEntry), static e => e.Object is not null);
    private ObjectWithKey ReadEntry() => new() { Key = file.ReadString(), Object = ReadObject() };

    private SceneState ReadScene() =>
        new() { SceneName = file.ReadString(), PersistentItems = ReadList(ReadWorldItem), BrainInstanceStates = ReadList(ReadBrainInstance) };
    private BrainInstanceState ReadBrainInstance() =>
        new() { InstanceObjectName = file.ReadString(), ContainedDatasLocalVariableStates = ReadList(ReadBrainVariableList) };

    // ---- any value ----

    private object ReadObject()
    {
        // Values lie within values. Nesting that is too deep throws here, which can be caught; a
        // real stack overflow would end the process.
        RuntimeHelpers.EnsureSufficientExecutionStack();
        var code = (SaveStateTypeCode)file.ReadInt16();
        // Only objects and assets are followed by an array flag and the numbers of a class. For
        // other codes the value comes at once.
        if (code is not (SaveStateTypeCode.Object or SaveStateTypeCode.ResourceReference)) return ReadObjectData(null, code);

        bool isArray = file.ReadBoolean();
        var type = GetType(file.ReadInt32(), file.ReadInt32());
        // A class may have turned into something else since; the file holds what it was.
        if (!isArray) return ReadObjectData(type is not null && SaveStateTypeCache.GetTypeCode(type) == code ? type : null, code);

        int length = ReadCount();
        if (type is null)
        {
            SkipElements(length);
            return null;
        }
        // The length is a number of bytes in this case, and they are returned as a byte array.
        if (SaveStateTypeCache.IsBlittableType(type)) return file.ReadBytes(length);

        var elementCode = SaveStateTypeCache.GetTypeCode(type);
        var elements = new List<object>(Math.Min(length, LongestUnread));
        while (elements.Count < length) elements.Add(SaveStateTypeCache.Fit(ReadObjectData(type, elementCode), type));
        // The array is made only after its elements have been read, so a false length has failed
        // before it costs memory.
        var array = Array.CreateInstance(type, length);
        for (int i = 0; i < length; i++) array.SetValue(elements[i], i);
        return array;
    }

    /// <summary>Without a type, an object or asset is only read past.</summary>
    private object ReadObjectData(Type type, SaveStateTypeCode code)
    {
        switch (code)
        {
            case SaveStateTypeCode.Object: return ReadMembers(type);
            case SaveStateTypeCode.Boolean: return file.ReadBoolean();
            case SaveStateTypeCode.Char: return file.ReadChar();
            case SaveStateTypeCode.SByte: return file.ReadSByte();
            case SaveStateTypeCode.Byte: return file.ReadByte();
            case SaveStateTypeCode.Int16: return file.ReadInt16();
            case SaveStateTypeCode.UInt16: return file.ReadUInt16();
            case SaveStateTypeCode.Int32: return file.ReadInt32();
            case SaveStateTypeCode.UInt32: return file.ReadUInt32();
            case SaveStateTypeCode.Int64: return file.ReadInt64();
            case SaveStateTypeCode.UInt64: return file.ReadUInt64();
            case SaveStateTypeCode.Single: return file.ReadSingle();
            case SaveStateTypeCode.Double: return file.ReadDouble();
            case SaveStateTypeCode.Decimal: return file.ReadDecimal();
            case SaveStateTypeCode.DateTime: return DateTime.FromBinary(file.ReadInt64());
            case SaveStateTypeCode.String: return file.ReadString();
            case SaveStateTypeCode.BrainVariableListState: return ReadBrainVariableList();
            case SaveStateTypeCode.BrainVariableState: return ReadBrainVariable();
            case SaveStateTypeCode.WorldItemState: return ReadWorldItem();
            case SaveStateTypeCode.PropertyItemState: return ReadPropertyItem();
            case SaveStateTypeCode.ObjectWithKey: return ReadEntry();
            // The name is read before ReadAsset is called, so the position moves on even when
            // there is no class to load it for.
            case SaveStateTypeCode.ResourceReference: return ReadAsset(type, file.ReadString());
            case SaveStateTypeCode.SaveableTexture: return ReadSaveableTexture();
            default:
                // An unknown code is the sign that SkipElements has guessed wrong, and the
                // exception makes it try the next form.
                if (isGuessing) throw new InvalidDataException();

                Log.Error($"Unsupported TypeCode encountered during load! Type Code: {code}");
                return null;
        }
    }

    private object ReadMembers(Type type)
    {
        var members = type is null ? null : SaveStateTypeCache.GetTypeData(type);
        // Null when the class is unknown: the loop then reads each member past and nothing is
        // kept.
        object thing = members is null ? null : Make(type);
        bool loadedBefore = loadImages;
        // It can only be switched off here, never on, so objects further inside inherit it; the
        // old value returns after the loop.
        loadImages &= members is not { IgnoreSaveableTextures: true };
        for (int left = ReadCount(); left > 0; left--)
        {
            string name = NameAt(dataNames, file.ReadInt32());
            var kind = (SaveStateTypeCode)file.ReadInt16();
            if (isGuessing && (name is null || kind is not (SaveStateTypeCode.Field or SaveStateTypeCode.Property))) throw new InvalidDataException();

            // Read before it is known whether anyone wants it, or the next member would start at
            // the wrong place. A null is not assigned, so the member keeps what Make gave it.
            object value = ReadObject();
            if (members is { IsCollection: true }) thing = FillCollection(thing, name, value);
            else if (members is not null && value is not null) Assign(thing, members, kind, name, value);
        }
        loadImages = loadedBefore;
        return thing;
    }

    /// <summary>
    /// A class without a parameterless constructor is made without running any, so its field
    /// initializers don't run either and unsaved members are zero or null.
    /// </summary>
    private static object Make(Type type) =>
        type.IsValueType || type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, []) is not null
            ? Activator.CreateInstance(type, nonPublic: true) : RuntimeHelpers.GetUninitializedObject(type);

    /// <summary>
    /// The thing is passed as an object, so a struct stays in its box and SetValue changes that
    /// one, not a copy. A member that the class no longer has is passed over; one that refuses its
    /// value is logged, and the others still load.
    /// </summary>
    private static void Assign(object thing, SaveStateTypeInfo members, SaveStateTypeCode kind, string name, object value)
    {
        try
        {
            if (kind == SaveStateTypeCode.Field && members.TryGetField(name, out var field))
                field.SetValue(thing, SaveStateTypeCache.Fit(value, field.FieldType));
            else if (kind == SaveStateTypeCode.Property && members.TryGetProperty(name, out var property))
                property.SetValue(thing, SaveStateTypeCache.Fit(value, property.PropertyType));
        }
        catch (Exception fault)
        {
            string what = kind == SaveStateTypeCode.Field ? "field" : "property";
            Log.Error($"Failed to load {what} value. Type: {thing.GetType().FullName}; Member: {name}; Exception: {fault}");
        }
    }

    /// <summary>The elements come first, some of them spare; then how many count. Fewer can be there, if assets have gone.</summary>
    private static object FillCollection(object collection, string name, object value)
    {
        // Declared as object, the value goes to the constructor as one argument; declared as
        // object[], it would be spread into several.
        if (name == "_items" && value is not null) return Activator.CreateInstance(collection.GetType(), value);

        // With four elements in _items and a _size of 3, the last one is taken off again. If there
        // are already fewer than _size, nothing happens.
        if (name == "_size" && collection is IList list && value is int size)
            while (list.Count > size) list.RemoveAt(list.Count - 1);
        return collection;
    }

    private Asset ReadAsset(Type type, string name)
    {
        // A guess may be wrong, so it must neither load anything nor log an error about a name
        // that isn't one.
        if (type is null || isGuessing) return null;

        string path = SerializationHelper.GetResourcesPathOfAssetFromName(name, type);
        if (Assets.Load(type, path) is Asset asset) return asset;

        Log.Error($"Unable to load {type.Name} from resources at path '{path}'.");
        return null;
    }

    private SaveableTexture ReadSaveableTexture()
    {
        var picture = new SaveableTexture();
        int width = file.ReadInt32(), height = file.ReadInt32();
        string path = file.ReadString();
        // Size and path are read before this, as they stand in the file whether the picture is
        // wanted or not.
        if (!loadImages || isGuessing) return picture;

        // The tags are a number between two markers behind the real path. They are cut off before
        // loading, and Tags stays as it was if the number can't be parsed.
        int tagsAt = path.IndexOf(SaveableTexture.TextureTagsStartMarker, StringComparison.Ordinal);
        if (tagsAt >= 0)
        {
            string number = path[(tagsAt + SaveableTexture.TextureTagsStartMarker.Length)..].Split(SaveableTexture.TextureTagsEndMarker)[0];
            if (int.TryParse(number, CultureInfo.InvariantCulture, out int tags)) picture.Tags = (TextureTags)tags;
            path = path[..tagsAt];
        }
        // A picture whose tags the filter turns down is loaded as data only. Only one that did
        // load is recorded in the ledger.
        if (path.Length > 0 && picture.Load(folder, width, height, path, dataOnly: !textureTagsFilter.Allows(picture.Tags)))
            SaveStateDiskImageLedger.RecordRead(picture);
        return picture;
    }

    // ---- classes that are gone ----

    /// <summary>Null for a class that the game no longer has, or that no save may make.</summary>
    private Type GetType(int typeNumber, int assemblyNumber)
    {
        if (types.TryGetValue((typeNumber, assemblyNumber), out var known)) return known;

        string name = NameAt(typeNames, typeNumber), assembly = NameAt(assemblyNames, assemblyNumber);
        var type = name is null ? null : TypeRetrieval.GetType(assembly is null ? name : $"{name}, {assembly}");
        // A class that is saved member by member must be plain as well. Any other is treated like
        // one that is gone, and its data is read past.
        if (type is not null && SaveStateTypeCache.GetTypeCode(type) == SaveStateTypeCode.Object && !SaveStateTypeCache.GetTypeData(type).IsPlain) type = null;
        return types[(typeNumber, assemblyNumber)] = type;
    }

    /// <summary>Only their class knew how the elements of an array were written, so it is taken for what fits: objects, assets or an enumeration.</summary>
    private void SkipElements(int length)
    {
        long start = file.BaseStream.Position;
        // loadImages is kept too, because a guess that throws inside ReadMembers skips the line
        // that would put it back.
        var before = (isGuessing, loadImages);
        isGuessing = true;
        // The order matters: numbers go last, since any four bytes are a number and that guess
        // fails only at the end of the file. An object without members is a count of 0, four
        // bytes, just like an enumeration value of 0, so mistaking one for the other does no harm.
        foreach (var skip in (Action[])[() => ReadMembers(null), SkipName, () => file.ReadInt32()])
        {
            try
            {
                // Each guess starts again at the first element, and the first to get through all
                // of them leaves the position behind the array.
                file.BaseStream.Position = start;
                for (int i = 0; i < length; i++) skip();
                break;
            }
            catch (Exception fault) when (fault is InvalidDataException or EndOfStreamException or FormatException or ArgumentException)
            {
                continue; // it is something else
            }
        }
        (isGuessing, loadImages) = before;

        void SkipName()
        {
            // Numbers read as text tend to hold control characters, which tells them from asset
            // names.
            if (file.ReadString().Any(char.IsControl)) throw new InvalidDataException();
        }
    }
}
