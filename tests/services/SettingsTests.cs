/*
 * Checks that settings survive a restart and a damaged file. Settings is static and keeps its file
 * in Folders.Persistent, so each test gets a temporary folder there, and Dispose puts the old one
 * back before deleting it.
 */
namespace Tidewick.Tests.Services;

public sealed class SettingsTests : IDisposable
{
    /// <summary>
    /// Field initialisers run before the constructor's body, so this still gets the old folder.
    /// </summary>
    private readonly string before = Folders.Persistent;
    private readonly string folder = Directory.CreateTempSubdirectory("settings").FullName;

    public SettingsTests() => Folders.Persistent = folder;

    /// <summary>
    /// Hides System.IO.File within this class, which is why that one is written out in full below.
    /// </summary>
    private string File => Path.Combine(folder, "settings.txt");

    public void Dispose()
    {
        Folders.Persistent = before;
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void OutlastTheProgram()
    {
        const string awkward = "Käse: {\"#\\\r\n\t} // \u2028 🏝";
        Settings.Set("whole", -3);
        Settings.Set("round float", 2f);
        Settings.Set("tiny", 1.2345678e-20f);
        Settings.Set("nothing", float.NaN);
        Settings.Set("huge", float.MaxValue);
        Settings.Set(awkward, awkward);
        Settings.Set("digits", "12");
        Settings.Set("gone", 1);
        Settings.Delete("gone");
        Settings.Flush();
        Restart();

        Assert.Equal(-3, Settings.GetInt("whole"));
        Assert.Equal(2f, Settings.GetFloat("round float"));
        // A float stays a float even when it is round: asked for as a whole number, 2 gives the
        // fallback 7.
        Assert.Equal(7, Settings.GetInt("round float", 7));
        Assert.Equal(1.2345678e-20f, Settings.GetFloat("tiny"));
        // Assert.Equal counts NaN as equal to itself, which == would not.
        Assert.Equal(float.NaN, Settings.GetFloat("nothing"));
        Assert.Equal(float.MaxValue, Settings.GetFloat("huge"));
        Assert.Equal(awkward, Settings.GetText(awkward));
        Assert.Equal("12", Settings.GetText("digits"));
        Assert.False(Settings.Has("gone"));
        Assert.Equal(5, Settings.GetInt("gone", 5));
    }

    [Fact]
    public void DamageCostsOnlyTheDamagedLines()
    {
        System.IO.File.WriteAllText(File, "volume: 0.5\n\"half a li\0\0\nsubtitles: \"Japanese\"\n: :\n}\nheight: 1");
        Assert.Equal(0.5f, Settings.GetFloat("volume"));
        Assert.Equal("Japanese", Settings.GetText("subtitles"));
        // The other way round works: a whole number in the file can be read as a float.
        Assert.Equal(1f, Settings.GetFloat("height"));
    }

    /// <summary>
    /// Asking for anything while another folder is set makes Settings let go of the values in
    /// memory, so the next question is answered from the file. Flush must come first.
    /// </summary>
    private void Restart()
    {
        Folders.Persistent = before;
        Settings.Has("");
        Folders.Persistent = folder;
    }
}
