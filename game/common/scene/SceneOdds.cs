using QuillfenVR;

/// <summary>Plays the clip that fits what the player has achieved.</summary>
public class MetricsBoardAnimation : Component
{
    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip anim1, anim2, anim3;
    [Authored] private GoalData goal1, goal2, goal3;

    protected override void OnEnabled() =>
        anim.Play((goal3.IsComplete || goal2.IsComplete ? anim3 : goal1.IsComplete ? anim2 : anim1).Name);
}

/// <summary>Makes way when the real one is here already.</summary>
public class DestroySelfIfUniqueObjectExists : Component
{
    [Authored] private UniqueObjectData targetObject;

    protected override void OnCreated()
    {
        if (UniqueObjectManager.Instance.UniqueObjectExists(targetObject)) Destroy(SceneObject);
    }
}

/// <summary>Gives copies their first colour.</summary>
public class ColorableItemPrefabIniter : ComponentTemplateIniter<ColorableItem>
{
    [Authored] private Color defaultColor;

    protected override void Init(ColorableItem spawnedPrefab) => spawnedPrefab.SetDefaultColor(defaultColor);
}

/// <summary>Paints a row of things in the colours of a palette, round and round.</summary>
public class ColorableItemFromPallette : Component
{
    [Authored] private ColorPalette palette;
    [Authored] private List<ColorableItem> itemsToColor = [];

    protected override void OnStarted()
    {
        for (int i = 0; i < itemsToColor.Count; i++) itemsToColor[i].ChangeColor(palette.Colors[i % palette.Colors.Length]);
    }
}

/// <summary>Only there when a trailer is filmed.</summary>
public class TrailerBuildOnly : Component
{
    protected override void OnCreated() => SceneObject.SetActive(false);
}
