using System.Globalization;
using System.Text;
using QuillfenVR.Teleportation;

/// <summary>Keeps the views of a scene in a text file: for each zone its name, then four lines with a view or "-".</summary>
public partial class SpectatorDroneEnvironment
{
    private const int ViewsOfZone = 4;
    private const float UsualFieldOfView = 70f;
    private const string NoView = "-";
    private static readonly Vector3 UsualPlace = new(1f, 1.5f, 1f);

    private static TeleportZone[] Zones => [.. World.Current.Scenes.FindAll<TeleportZone>().Where(static z => z.TeleportZoneData != null)];

    /// <exception cref="IOException">The file can't be written.</exception>
    public void SaveViewsToFile(string fileName)
    {
        var text = new StringBuilder();
        foreach (var zone in Zones)
        {
            text.AppendLine(zone.TeleportZoneData.UniqueName);
            for (int i = 0; i < ViewsOfZone; i++)
                text.AppendLine(GetZoneView(zone.TeleportZoneData, i) is { } view ? Write(view.Transform, zone.Transform) : NoView);
        }
        SafeFile.Write(fileName, Encoding.UTF8.GetBytes(text.ToString()));
    }

    private static string Write(Transform view, Transform zone)
    {
        var (place, angles) = (zone.ToLocalPoint(view.Position), (zone.Rotation.Inverse * view.Rotation).EulerAngles);
        return string.Create(
            CultureInfo.InvariantCulture,
            $"{place.x:0.00} {place.y:0.00} {place.z:0.00} {WholeDegrees(angles.y)} {WholeDegrees(angles.x)} {view.Get<SpectatorDroneView>().FieldOfView:0}");
    }

    private static int WholeDegrees(float angle) => ((int)MathF.Round(angle) + 360) % 360;

    /// <summary>Makes the views that the file lists in place of those there are. A file that isn't there yet is written first.</summary>
    public void GenerateViewsFromFile(string fileName, Transform viewsParent)
    {
        for (int i = viewsParent.ChildCount - 1; i >= 0; i--) DestroyNow(viewsParent.Child(i).SceneObject);
        try
        {
            if (!File.Exists(fileName)) SaveViewsToFile(fileName);
            Read(File.ReadAllLines(fileName), viewsParent);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or FormatException)
        {
            Log.Error($"{fileName}: {fault.Message}");
        }
    }

    private void Read(string[] lines, Transform viewsParent)
    {
        var zones = Zones;
        for (int i = 0; i + ViewsOfZone < lines.Length; i += ViewsOfZone + 1)
        {
            if (Array.Find(zones, z => z.TeleportZoneData.UniqueName == lines[i]) is not { } zone) continue;

            viewsByZoneData.Remove(zone.TeleportZoneData);
            for (int n = 1; n <= ViewsOfZone; n++) Read(lines[i + n], zone).Transform.SetParent(viewsParent);
        }
        foreach (var zone in zones)
            if (GetZoneView(zone.TeleportZoneData, 0) == null)
                for (int n = 0; n < ViewsOfZone; n++) CreateNewView(zone, Vector3.Zero, Quaternion.Identity, UsualFieldOfView).Transform.SetParent(viewsParent);
    }

    /// <exception cref="FormatException">The line has other than six numbers.</exception>
    private SpectatorDroneView Read(string line, TeleportZone zone)
    {
        if (line == NoView) return CreateNewView(zone, UsualPlace, Quaternion.LookRotation(-UsualPlace), UsualFieldOfView);

        // Files of old have the decimal comma of the machine that wrote them.
        float[] numbers = Array.ConvertAll(
            line.Replace(',', '.').Split((char[])null, StringSplitOptions.RemoveEmptyEntries),
            static n => float.Parse(n, CultureInfo.InvariantCulture));
        return numbers is [var x, var y, var z, var yaw, var pitch, var fieldOfView]
            ? CreateNewView(zone, new Vector3(x, y, z), Quaternion.Euler(pitch, yaw, 0f), fieldOfView)
            : throw new FormatException($"\"{line}\" should have six numbers: x, y, z, yaw, pitch and field of view");
    }
}

/// <summary>Lays out the views of its scene as the file in the player's folder has them.</summary>
public class SpectatorDroneViewTest : Component
{
    private string FileName => Path.Combine(Folders.Persistent, $"DroneViews_{SceneObject.Scene.Name}.txt");

    protected override void OnStarted() => SpectatorDroneEnvironment.Instance.GenerateViewsFromFile(FileName, Transform);
}
