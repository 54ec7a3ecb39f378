namespace Tidewick.Engine;

/// <summary>Data that lives in a file under content/ and is shared by all who use it. Derive to give it authored fields.</summary>
public abstract class Asset : EngineObject
{
    /// <summary>Path under content/ without the ending; empty for one made by code.</summary>
    public string AssetPath { get; internal set; } = "";

    /// <summary>Takes what a content file says: each authored field by its name, unless a class has a notation of its own.</summary>
    protected internal virtual void Read(ValueReader values, Sheet sheet) => values.Fill(this, sheet);

    /// <summary>All authored fields are set.</summary>
    protected internal virtual void OnLoaded() { }
}

/// <summary>Where the assets of a class are found.</summary>
/// <remarks>
/// <code>
/// [Content(Home = "Items")] // "Mug" is found as Items/Mug too
/// [Content(Ending = "brain")] // written in greeter.brain, or with others in hosts.brains, instead of as { Class: fields }
/// </code>
/// </remarks>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ContentAttribute : Attribute
{
    public string Home { get; init; } = "";
    public string Ending { get; init; } = "";
}
