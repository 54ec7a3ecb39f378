/*
 * Builds one clickable spot for each palette when created, then ties clicks to the avatar's
 * colours while enabled. A click is matched to a palette by the spot's index and handed to the
 * avatar for each part. The ring is not moved by the click: it follows the avatar's ColorChanged
 * event, so changes made elsewhere show here too.
 */
using QuillfenVR.Audio;
using static QuillfenVR.PlayerAvatarController;

namespace QuillfenVR;

/// <summary>Spots of colour side by side. Who points at one and clicks wears that colour.</summary>
public class PaletteRow : Component, ITakesClicks
{
    private const float FadeSeconds = 0.35f;

    [Authored] private AvatarColorPaletteCollection palettes;

    /// <summary>All of them take the colour; the first one shows which it is.</summary>
    [Authored] private ColorableAvatarPart[] parts = [];
    [Authored] private MeshRenderer spot;
    [Authored] private float distance = 0.06f;

    /// <summary>Lies around the spot of what is worn.</summary>
    [Authored] private Transform ring;
    [Authored] private SoundClip sound;

    /// <summary>
    /// Runs parallel to palettes.Datas: the index of a collider here is the index of its palette
    /// there.
    /// </summary>
    private Collider[] spots = [];
    private PlayerAvatarController avatar;

    protected override void OnCreated()
    {
        spots = new Collider[palettes.Datas.Length];
        for (int i = 0; i < spots.Length; i++)
        {
            var made = SpawnUtils.SpawnFromTemplate(spot, parent: Transform);
            made.Transform.SetLocalPose(PlaceOf(i), Quaternion.Identity);
            made.Tint = palettes.Datas[i].DisplayColor;
            spots[i] = made.Get<Collider>();
            if (palettes.Datas[i] is AvatarShirtColorPaletteData { IsPrinted: true } printed) Dot(made.Transform, printed.SecondaryColor);
        }
    }

    /// <summary>Tells that there is a second colour.</summary>
    private void Dot(Transform on, Color color)
    {
        var dot = SpawnUtils.SpawnFromTemplate(spot, parent: on);
        dot.Transform.SetLocalPose(Vector3.Back * 0.006f, Quaternion.Identity);
        dot.Transform.LocalScale = Vector3.One * 0.5f;
        dot.Tint = color;
        // Clicks must reach the spot beneath: a hit on the dot's collider would not be found in
        // spots and would be ignored.
        dot.Get<Collider>().Enabled = false;
    }

    /// <summary>
    /// Centres the row on its own origin: four palettes 0.06 apart lie at -0.09, -0.03, 0.03 and
    /// 0.09.
    /// </summary>
    private Vector3 PlaceOf(int index) => new(distance * (index - ((palettes.Datas.Length - 1) * 0.5f)), 0f, 0f);

    protected override void OnEnabled()
    {
        avatar = ItemToggle.Avatar;
        avatar.ColorChanged += Avatar_ColorChanged;
        HandPointer.Instance.Clicked += Click;
        // Colours may have changed while this was disabled and heard no events.
        ShowWorn();
    }

    protected override void OnDisabled()
    {
        avatar.ColorChanged -= Avatar_ColorChanged;
        HandPointer.Instance?.Clicked -= Click;
    }

    private void Click(RayHit hit)
    {
        int index = Array.IndexOf(spots, hit.Collider);
        // Clicked tells of hits on other things as well; those give -1.
        if (index < 0) return;

        foreach (var part in parts) avatar.UpdatePartColor(palettes.Datas[index], part, FadeSeconds, saveChange: true);
        if (sound != null) AudioManager.Instance.Play(sound, hit.Point);
    }

    private void Avatar_ColorChanged(AvatarColorPaletteData palette, ColorableAvatarPart part, float duration)
    {
        if (part == parts[0]) ShowWorn();
    }

    private void ShowWorn()
    {
        int index = Array.IndexOf(palettes.Datas, avatar.CustomizationData.PaletteOf(parts[0]));
        // What is worn may come from no palette of this row; then there is no spot to ring.
        ring.SceneObject.SetActive(index >= 0);
        if (index >= 0) ring.LocalPosition = PlaceOf(index);
    }
}
