using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

namespace QuillfenVR.Teleportation;

/// <summary>Shows where the player could go while they hold the teleport button: a ring and a
/// name on each place, and an arc to the one they point at.</summary>
public class TeleportGuide : Component
{
    private const int ArcPoints = 24;
    private const float ArcHeight = 0.35f, GrowSpeed = 14f, RestingSize = 0.75f, NameHeight = 1.35f, NameGap = 4f, FarAway = 12f;
    private const int MostOnASide = 6;

    /// <summary>Of the picture's height. What somebody says stands below the names meanwhile, and never makes them move.</summary>
    private const float RoomForWords = 0.2f;

    [Authored] private Transform ringPrefab;
    [Authored] private Line arc;

    /// <summary>In front of everything, or a post or a hand might hide a name.</summary>
    [Authored] private Panel names;
    [Authored] private Layout namePrefab;

    /// <summary>Of what is far away, with no sign to it here. Smaller, or the next places would be lost among them.</summary>
    [Authored] private Layout farNamePrefab;
    [Authored] private Color nameColor = Color.White, aimedNameColor = Color.White;

    /// <summary>Of what isn't part of the place where the player is: whoever looks for either reads only half of the names.</summary>
    [Authored] private Color farNameColor = Color.White;

    private readonly List<Place> places = [];
    private Rect[] keptClear = []; // a new memory was there when the names came; they don't move once it is gone
    private int onLeft, onRight;

    /// <summary>From the left edge over the picture to the right one, which point to what lies beyond them.</summary>
    private readonly record struct Place(TeleportZone Zone, Transform Ring, Layout Name, Label Words, string[] Texts, ScenePlace FarPlace, Transform Sign)
    {
        public bool IsElsewhere => FarPlace != null || Zone.PointType == TeleportZone.TeleportPointTypes.SceneLink;
    }

    protected override void OnLateFrame()
    {
        var teleports = TeleportManager.Instance;
        if (teleports.IsPressingTeleportButton && places.Count == 0) Lay(teleports);
        else if (!teleports.IsPressingTeleportButton && places.Count > 0) Clear();

        var target = teleports.IsCurrentlyHighlightedLinkActive ? teleports.CurrentlyHighlightedZone : null;
        onLeft = onRight = 0;
        for (int i = 0; i < places.Count; i++)
        {
            var (zone, ring, name) = (places[i].Zone, places[i].Ring, places[i].Name);
            ring.LocalScale = Vector3.Lerp(ring.LocalScale, Vector3.One * (zone == target ? 1f : RestingSize), 1f - MathF.Exp(-GrowSpeed * Time.Delta));
            name.Color = zone == target ? aimedNameColor : places[i].IsElsewhere ? farNameColor : nameColor;
            Put(i);
        }
        teleports.Named = FindNamed(teleports.Aim);
        arc.Enabled = target != null;
        if (target != null) Draw(GetPointingHand().Position, target.Position);
    }

    private void Lay(TeleportManager teleports)
    {
        keptClear =
        [
            .. CaptionManager.Instance.GetBelow<CaptionHUDController>().FindCardsBeforeEyes()
                .Select(c => new Rect(Vector2.Scale(c.Min - new Vector2(0.5f, 0.5f), names.Size), Vector2.Scale(c.Size, names.Size))),
        ];
        var here = teleports.CurrentZone.GetAbove<ScenePlace>();
        TeleportZone[] zones = [.. teleports.GetReachableZones().Where(teleports.IsOffered)];
        foreach (var nearest in zones.OrderBy(z => GetSignNearby(z, here) == null))
        {
            var (place, sign) = (GetFarPlace(nearest, here), GetSignNearby(nearest, here));
            // A house has one name, too, for who is elsewhere.
            if (place != null && (places.Exists(p => p.FarPlace == place) || (place.House != place.Title && place.House != here?.House))) continue;

            // One zone stands for all of a place that is far away: the one that a sign here leads to, or its first, to which signs elsewhere lead.
            var zone = place == null || sign != null ? nearest : zones.Where(z => GetFarPlace(z, here) == place).MinBy(static z => z.Transform.SiblingIndex);
            var ring = SpawnUtils.SpawnFromTemplate(ringPrefab, zone.Position, zone.Transform.Rotation, Transform);
            ring.LocalScale = Vector3.Zero;
            var name = SpawnUtils.SpawnFromTemplate(place != null && sign == null ? farNamePrefab : namePrefab, parent: names.Transform);
            string title = place != null ? place.Title : zone.Title;
            places.Add(new(zone, ring, name, name.GetBelow<Label>(), [$"← {title}", title, $"{title} →"], place, sign));
        }
    }

    /// <summary>Between indoors and outdoors nothing is near. No way leads to where one is.</summary>
    private static ScenePlace GetFarPlace(TeleportZone zone, ScenePlace here) =>
        zone.PointType == TeleportZone.TeleportPointTypes.TeleportZone
        && zone.GetAbove<ScenePlace>() is { } place
        && place != here
        && (Vector3.Distance(zone.Position, Rig.Origin.Position) > FarAway || ScenePlace.HaveWallBetween(place, here))
            ? place
            : null;

    /// <summary>Several doors may lead there, of which the nearest has its name.</summary>
    private static Transform GetSignNearby(TeleportZone zone, ScenePlace here) =>
        zone.Signs.Where(s => s && s.SceneObject.ActiveInHierarchy && GetDistance(s) < FarAway && !ScenePlace.HaveWallBetween(s.GetAbove<ScenePlace>(), here)).MinBy(GetDistance);

    private static float GetDistance(Transform sign) => Vector3.Distance(sign.Position, Rig.Origin.Position);

    private void Clear()
    {
        foreach (var place in places)
        {
            Destroy(place.Ring.SceneObject);
            Destroy(place.Name.SceneObject);
        }
        places.Clear();
    }

    /// <summary>Over its place in the picture, or at the edge that is nearer to it; and over the names of nearer places that
    /// are in the way, below them where the picture ends, or beside them where it is full.</summary>
    private void Put(int index)
    {
        var (zone, _, name, words, texts, _, sign) = places[index];
        var spot = sign ? sign.Position : zone.Position + (Vector3.Up * NameHeight);
        var camera = Rig.HMDCamera;
        var seen = camera.WorldToViewport(spot);
        int side = seen.z > 0f && seen.x is > 0f and < 1f ? 0 : camera.Transform.ToLocalPoint(spot).x < 0f ? -1 : 1;
        name.SceneObject.SetActive(side == 0 || (side < 0 ? onLeft++ : onRight++) < MostOnASide);
        if (!name.IsActive) return;

        words.Text = texts[side + 1];
        var size = name.Place.Size;
        var room = (names.Size - size) * 0.5f;
        var at = side == 0 ? Vector2.Scale(new Vector2(seen.x - 0.5f, seen.y - 0.5f), names.Size) : new Vector2(side * room.x, 0f);
        float lowest = (RoomForWords * names.Size.y) - room.y;
        at = new(Math.Clamp(at.x, -room.x, room.x), Math.Clamp(at.y, lowest, room.y));
        var (first, way, inwards) = (at.y, 1f, at.x > 0f ? -1f : 1f);
        while (FindInTheWay(index, at, size) is { } other)
        {
            at.y = other.Middle + (way * (((size.y + other.Height) * 0.5f) + NameGap));
            if (at.y > room.y) (at.y, way) = (first, -1f);
            else if (at.y < lowest) (at, way) = (new(at.x + (inwards * (size.x + NameGap)), first), 1f);
        }
        name.Shift = at;
    }

    /// <summary>The zone whose name the player points at, also at the very edge of the picture and
    /// between two names: nobody means what lies behind them.</summary>
    private TeleportZone FindNamed(ITeleportAim aim)
    {
        if (aim is null) return null;

        var spot = aim.Spot * (names.Size.y * 0.5f);
        foreach (var (zone, _, name, _, _, _, _) in places)
        {
            var (apart, room) = (spot - name.Shift, name.Place.Size + new Vector2(NameGap, NameGap));
            if (name.IsActive && MathF.Abs(apart.x) <= room.x * 0.5f && MathF.Abs(apart.y) <= room.y * 0.5f) return zone;
        }
        return null;
    }

    private (float Middle, float Height)? FindInTheWay(int index, Vector2 at, Vector2 size)
    {
        for (int i = 0; i < index; i++)
        {
            var other = places[i].Name;
            var (apart, room) = (other.Shift - at, (size + other.Place.Size) * 0.5f);
            if (other.IsActive && MathF.Abs(apart.x) < room.x && MathF.Abs(apart.y) < room.y) return (other.Shift.y, other.Place.Size.y);
        }
        foreach (var card in keptClear)
            if (card.Overlaps(new(at - (size * 0.5f), size))) return (card.Center.y, card.height);
        return null;
    }

    private static Transform GetPointingHand() => Rig.Hands[TeleportManager.Instance.GetTeleportButtonState(0) ? 0 : 1].Transform;

    private void Draw(Vector3 from, Vector3 to)
    {
        arc.Count = ArcPoints;
        for (int i = 0; i < ArcPoints; i++)
        {
            float t = i / (ArcPoints - 1f);
            arc[i] = Vector3.Lerp(from, to, t) + (Vector3.Up * (4f * ArcHeight * t * (1f - t)));
        }
    }
}
