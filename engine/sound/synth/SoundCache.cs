using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Tidewick.Engine.Synthesis;

/// <summary>Keeps sounds that take long to make, as files that can also be listened to.</summary>
internal static class SoundCache
{
    private const int MostFiles = 64, HeaderLength = 44;

    private static readonly string Folder = Path.Combine(Folders.Temporary, "Sounds");

    /// <param name="text">All that decides how it sounds, beside this program's own code.</param>
    public static float[] Get(string text, Func<float[]> make)
    {
        // A changed synthesiser makes other sounds of the same text.
        var version = typeof(SoundCache).Module.ModuleVersionId;
        string file = Path.Combine(Folder, Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes($"{version} {text}")), 0, 12) + ".wav");
        try
        {
            if (File.Exists(file)) return MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(file).AsSpan(HeaderLength)).ToArray();
        }
        catch (IOException fault)
        {
            Log.Warning($"A kept sound can't be read and is made anew: {fault.Message}");
        }
        float[] sound = make();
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

    /// <summary>One channel of floats, as players know it.</summary>
    private static byte[] Wave(float[] samples)
    {
        const int rate = Canvas.Rate, bytes = sizeof(float);
        int length = samples.Length * bytes;
        using var stream = new MemoryStream(HeaderLength + length);
        using var writer = new BinaryWriter(stream);
        writer.Write("RIFF"u8);
        writer.Write(HeaderLength - 8 + length);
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
        return stream.ToArray();
    }
}
