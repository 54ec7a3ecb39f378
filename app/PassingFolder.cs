namespace Tidewick.App;

/// <summary>Where an unattended run keeps settings and photos until it ends. Those of a player would change what it shows.</summary>
internal sealed class PassingFolder : IDisposable
{
    public PassingFolder() => Folders.Persistent = Directory.CreateTempSubdirectory("tidewick-run").FullName;

    public void Dispose() => Directory.Delete(Folders.Persistent, recursive: true);
}
