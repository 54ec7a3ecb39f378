namespace Tidewick.Engine;

/// <summary>Data that lives in a file under content/ and is shared by all who use it. Derive to give it authored fields.</summary>
public abstract class Asset : EngineObject
{
    /// <summary>Path under content/ without the ending; empty for one made by code.</summary>
    public string AssetPath { get; internal set; } = "";

    /// <summary>All authored fields are set.</summary>
    protected internal virtual void OnLoaded() { }
}
