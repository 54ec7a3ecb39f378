using System.Collections;
using System.Globalization;
using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>A number that changes with whatever was added, the same in every run: tells whether what a cache keeps still fits.</summary>
/// <remarks>It notices accidents, not forgeries.</remarks>
internal struct Fingerprint()
{
    private ulong sum = 14695981039346656037;

    public void Add(ReadOnlySpan<char> text) => Add(MemoryMarshal.AsBytes(text));

    public void Add(ReadOnlySpan<byte> bytes)
    {
        var words = MemoryMarshal.Cast<byte, ulong>(bytes);
        foreach (ulong word in words) Add(word);
        ulong last = 0;
        foreach (byte left in bytes[(words.Length * sizeof(ulong))..]) last = (last << 8) | left;
        Add(last);
        Add((ulong)bytes.Length); // so that nothing moves from one text to the next unseen
    }

    public void Add(ulong word)
    {
        sum = (sum ^ word) * 0x9E3779B97F4A7C15;
        sum ^= sum >> 29;
    }

    /// <summary>All that a text says, but not how it is set.</summary>
    public void Add(Sheet sheet)
    {
        Add((ulong)(sheet.IsMap ? 1 : sheet.IsList ? 2 : 3));
        Add(sheet.Text.AsSpan());
        foreach (var (name, value) in sheet.Entries)
        {
            Add(name.AsSpan());
            Add(value);
        }
        foreach (var item in sheet.Items) Add(item);
        Add(4);
    }

    /// <summary>All that content files set in a thing. Other things that it names count by their names.</summary>
    public void AddFields(object thing)
    {
        var fields = AuthoredFields.Of(thing.GetType()).All;
        foreach (var field in fields) Add(field.GetValue(thing));
        if (fields.Length == 0) Add(thing.ToString().AsSpan());
    }

    private void Add(object? value)
    {
        switch (value)
        {
            case null:
                Add(5);
                break;
            case string text:
                Add(text.AsSpan());
                break;
            case IConvertible number:
                Add(BitConverter.DoubleToUInt64Bits(Convert.ToDouble(number, CultureInfo.InvariantCulture)));
                break;
            case Curve curve:
                foreach (var key in curve.Keys) AddFields(key);
                break;
            case EngineObject other:
                Add(other.Name.AsSpan());
                break;
            case IEnumerable items:
                foreach (object? item in items) Add(item);
                Add(4);
                break;
            default:
                AddFields(value);
                break;
        }
    }

    public readonly ulong Value => sum;
    public override readonly string ToString() => sum.ToString("X16");
}
