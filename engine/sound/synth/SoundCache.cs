using System.Buffers.Binary;
using System.Reflection;
using System.Runtime.InteropServices;
using Tidewick.Engine.Mixing;

namespace Tidewick.Engine.Synthesis;

/// <summary>Keeps sounds that take long to make, as files that can also be listened to.</summary>
internal static class SoundCache
{
    private const int MostFiles = 500, HeaderLength = 44, SumLength = 16;

    private static readonly string Folder = Path.Combine(Folders.Cache, "sounds");

    // A changed synthesiser makes other sounds of the same text.
    private static readonly string Version =
        typeof(SoundCache).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().First(static a => a.Key == "Synthesiser").Value!;

    /// <summary>Whether a sound is there, so that it costs little to get.</summary>
    public static bool Has(ContentFile text, SoundRecipe recipe) => File.Exists(FileOf(text, recipe));

    /// <param name="text">What the recipe was read from.</param>
    public static ReadOnlyMemory<float> Get(ContentFile text, SoundRecipe recipe, int seed)
    {
        string file = FileOf(text, recipe);
        try
        {
            if (File.Exists(file)) return Read(file);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"A kept sound can't be read and is made anew: {fault.Message}");
        }
        float[] sound = recipe.Render(seed);
        try
        {
            Directory.CreateDirectory(Folder);
            string draft = $"{file}.{Guid.NewGuid():N}";
            File.WriteAllBytes(draft, Wave(sound));
            File.Move(draft, file, overwrite: true);
            foreach (var old in new DirectoryInfo(Folder).GetFiles().OrderByDescending(f => f.LastWriteTimeUtc).Skip(MostFiles)) old.Delete();
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"A sound can't be kept for the next start: {fault.Message}");
        }
        return sound;
    }

    /// <summary>Another one for each text, and for each way in which the voices in it sound.</summary>
    public static string FileOf(ContentFile text, SoundRecipe recipe)
    {
        var sum = new Fingerprint();
        sum.Add(Version.AsSpan());
        sum.Add(text.Path.AsSpan()); // which seeds its dice
        sum.Add(text.Sheet);
        foreach (var voice in recipe.Voices) sum.AddFields(voice);
        return Path.Combine(Folder, $"{sum}.wav");
    }

    private static ReadOnlyMemory<float> Read(string file)
    {
        using var stream = File.OpenHandle(file);
        // After a power cut it may be empty, or end in zeros. Taken for whole, it would be silent for good;
        // and samples that are no numbers would silence all that is played beside them.
        Span<byte> said = stackalloc byte[sizeof(int)];
        RandomAccess.Read(stream, said, HeaderLength - said.Length);
        int length = BinaryPrimitives.ReadInt32LittleEndian(said);
        if (length == 0 || RandomAccess.GetLength(stream) != HeaderLength + length + SumLength) throw new EndOfStreamException("it isn't whole");

        var samples = new NativeSamples(length / sizeof(float)).Memory;
        var bytes = MemoryMarshal.AsBytes(samples.Span);
        for (int done = 0, count; done < bytes.Length; done += count)
        {
            count = RandomAccess.Read(stream, bytes[done..], HeaderLength + done);
            if (count == 0) throw new EndOfStreamException("it is shorter than it was");
        }
        Span<byte> sum = stackalloc byte[sizeof(ulong)];
        RandomAccess.Read(stream, sum, HeaderLength + length + SumLength - sum.Length);
        return BinaryPrimitives.ReadUInt64LittleEndian(sum) == SumOf(bytes) ? samples : throw new IOException("it is damaged");
    }

    private static ulong SumOf(ReadOnlySpan<byte> samples)
    {
        var sum = new Fingerprint();
        sum.Add(samples);
        return sum.Value;
    }

    /// <summary>One channel of floats, as players know it, and a part that they skip.</summary>
    private static byte[] Wave(float[] samples)
    {
        const int rate = Tape.Rate, bytes = sizeof(float);
        int length = samples.Length * bytes;
        using var stream = new MemoryStream(HeaderLength + length + SumLength);
        using var writer = new BinaryWriter(stream);
        writer.Write("RIFF"u8);
        writer.Write(HeaderLength - 8 + length + SumLength);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)3); // floats
        writer.Write((short)1);
        writer.Write(rate);
        writer.Write(rate * bytes);
        writer.Write((short)bytes);
        writer.Write((short)(bytes * 8));
        writer.Write("data"u8);
        writer.Write(length);
        writer.Write(MemoryMarshal.AsBytes(samples.AsSpan()));
        writer.Write("sum "u8);
        writer.Write(sizeof(ulong));
        writer.Write(SumOf(MemoryMarshal.AsBytes(samples.AsSpan())));
        return stream.ToArray();
    }
}
