namespace QuillfenVR.Brain;

/// <summary>Effects that run together or one after another, and what happens when the node runs again meanwhile.</summary>
public class BrainNode(int id)
{
    public enum InterruptTypes { DontRunIfAlreadyRunning, ExecuteAdditively, InterruptSelf }

    /// <summary>The last two run all effects but the last, and that one when all or any of the others have completed.</summary>
    public enum ExecuteTypes { ExecuteInOrder, OneRandomEffect, OneRandomEffectNonRepeating, WaitForAllThenContinue, WaitForAnyThenContinue }

    public int ID { get; } = id;
    public string Name { get; private set; } = "";
    public string Comment { get; private set; } = "";

    /// <summary>Place on an author's canvas.</summary>
    public Vector2 Position { get; private set; }

    /// <summary>Number of a <see cref="BrainNodeGroup"/>; -1 for none.</summary>
    public int Group { get; private set; } = -1;
    public InterruptTypes InterruptType { get; private set; }
    public ExecuteTypes ExecuteType { get; private set; }
    public List<BrainEffect> Effects { get; } = [];

    public string FormattedName => string.IsNullOrWhiteSpace(Name) ? $"Node ID #{ID}" : Name;

    public void EditorSetName(string name) => Name = name;
    public void EditorSetComment(string comment) => Comment = comment;
    public void EditorSetGroup(int group) => Group = group;
    public void EditorSetPosition(Vector2 position) => Position = new(MathF.Round(position.x), MathF.Round(position.y));
    public void EditorSetInterruptType(InterruptTypes type) => InterruptType = type;
    public void EditorSetExecuteType(ExecuteTypes type) => ExecuteType = type;

    /// <summary>Names the node, with a number behind when the brain has that name already.</summary>
    public void SetNameEnsuringUniqueness(string name, BrainData brain)
    {
        Name = name;
        if (name.Length == 0) return;

        for (int count; (count = brain.GetCountOfNodesWithName(Name)) > 1;) Name += $" ({count})";
    }

    public BrainNode Copy(int newID)
    {
        var copy = new BrainNode(newID)
        {
            Name = Name.Length == 0 ? "" : Name + " copy",
            Comment = Comment,
            Group = Group,
            InterruptType = InterruptType,
            ExecuteType = ExecuteType,
        };
        copy.Effects.AddRange(Effects.Select(static e => e.Copy()));
        return copy;
    }

    public override string ToString() => FormattedName;
}

/// <summary>Nodes that belong together, so that they can be stopped together.</summary>
public class BrainNodeGroup(int id)
{
    public int ID { get; } = id;
    public string Name { get; private set; } = "";
    public Color Color { get; private set; } = Color.White;

    public void EditorSetName(string name) => Name = name;
    public void EditorSetColor(Color color) => Color = color;
}
