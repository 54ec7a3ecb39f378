namespace Tidewick.Engine;

/// <summary>Builds scene objects from text, asleep.</summary>
/// <remarks>
/// <code>
/// Table: { at: [0 0 .4] turn: 20 MeshRenderer: table BoxCollider: [1.3 .05 1.3]
///   inside: {
///     Mug: { from: Items/Mug at: [.2 .75 0] }
///   } }
/// </code>
/// A copy that changes nothing can be written short: <c>Mug: Items/Mug</c>.
/// Small words speak of the object itself; a capital starts a component, followed by its fields or by its first field's value.
/// <c>later: Galley/Near</c> switches an object off and gives it that template's children when it is first switched on.
/// <c>ring: 8</c> sets eight of an object around its parent, Wall1 to Wall8; <c>ring: [4 180]</c> goes only half way round.
/// Under <c>from</c>, what follows changes the copy: a component or child of a name that is there already is amended.
/// </remarks>
internal sealed class ObjectReader
{
    private readonly ContentFile file;
    private readonly ValueReader values;
    private readonly List<SceneObject> roots = [];
    private readonly List<(Component Component, Sheet Fields)> unfilled = [];

    public ObjectReader(ContentFile file)
    {
        this.file = file;
        values = new ValueReader(file, Find);
    }

    /// <summary>One object: a template.</summary>
    public SceneObject Template()
    {
        // Others may refer to the template while it is being filled, also in a circle.
        var root = Make(file.Name, file.Sheet, null, made =>
        {
            made.Template = file.Name;
            file.Publish?.Invoke(made);
        });
        root.IsShelved = true;
        Fill();
        return root;
    }

    /// <summary>All objects of a scene.</summary>
    public List<SceneObject> Scene()
    {
        foreach (var (name, sheet) in file.Sheet.Entries) Make(name, sheet, null);
        Fill();
        return roots;
    }

    private void Fill()
    {
        foreach (var (component, fields) in unfilled)
            values.Fill(component, fields, component.SceneObject, $"{Way(component.Transform)}/{component.GetType().Name}");
        unfilled.Clear();
    }

    private SceneObject Make(string name, Sheet sheet, Transform? parent, Action<SceneObject>? onMade = null)
    {
        SceneObject? made = null;
        if ((sheet.IsMap ? sheet["from"] : sheet) is { } from)
        {
            if (Assets.IsBeingRead(from.Text) || Assets.IsBeingRead(file.Beside(from.Text))) file.Fault(from.Line, name, $"'{from.Text}' is made from itself");
            else if ((Assets.Load<SceneObject>(file.Beside(from.Text)) ?? Assets.Load<SceneObject>(from.Text)) is not { } template)
                file.Fault(from.Line, name, $"there is no template '{from.Text}'");
            else made = Copier.Copy(template);
        }
        made ??= new SceneObject(name, scene: null);
        made.Name = name;
        onMade?.Invoke(made);
        if (parent is null)
        {
            roots.Add(made);
        }
        else
        {
            made.Transform.HangQuietly(parent);
            made.IsShelved = false;
        }
        if (sheet.IsMap) Amend(made, sheet);
        return made;
    }

    /// <summary>Copies around the parent, each turned by its share.</summary>
    private void MakeRing(string name, Sheet sheet, Sheet ring, Transform parent)
    {
        var (count, degrees) = ring is { Items: [var number, var part] } ? (number.Number, part.Number) : (ring.Number, 360f);
        for (int i = 0; i < count; i++)
        {
            var made = Make($"{name}{i + 1}", sheet, parent).Transform;
            var turn = Quaternion.Euler(0, i * degrees / count, 0);
            var at = turn * made.LocalPosition;
            made.SetLocalPose(new(Round(at.x), at.y, Round(at.z)), turn * made.LocalRotation);
        }

        // To a hundredth of a millimetre: what lies opposite must be its very mirror image, or things lean to one side.
        static float Round(float metres) => MathF.Round(metres * 1e5f) / 1e5f;
    }

    private void Amend(SceneObject target, Sheet sheet)
    {
        var taken = new HashSet<Component>();
        foreach (var (word, value) in sheet.Entries)
        {
            try
            {
                if (char.IsUpper(word[0])) AmendComponent(target, word, value, taken);
                else AmendObject(target, word, value);
            }
            catch (SheetException fault)
            {
                file.Fault(fault.Line, $"{Way(target.Transform)}.{word}", fault.Message);
            }
        }
    }

    private void AmendObject(SceneObject target, string word, Sheet value)
    {
        var transform = target.Transform;
        switch (word)
        {
            case "from" or "ring":
                break;
            case "at":
                transform.LocalPosition = ValueReader.ReadVector(value);
                break;
            case "turn":
                transform.LocalRotation = Quaternion.Euler(ValueReader.Angles(value));
                break;
            case "scale":
                transform.LocalScale = value.IsList ? ValueReader.ReadVector(value) : Vector3.One * value.Number;
                break;
            case "layer":
                target.Layer = LayerSettings.Number(value.Text) ?? throw new SheetException(value.Line, $"there is no layer '{value}'");
                break;
            case "tag":
                target.Tag = value.Text;
                break;
            case "static":
                target.IsStatic = IsYes(value);
                break;
            case "off":
                target.SetActiveQuietly(!IsYes(value));
                break;
            case "later":
                target.SetActiveQuietly(false);
                target.Later = value.Text;
                break;
            case "inside":
                foreach (var (name, child) in value.Entries)
                {
                    if (child.IsMap && child["ring"] is { } ring) MakeRing(name, child, ring, transform);
                    else if (child.IsMap && child["from"] is null && transform.Find(name) is { } there) Amend(there.SceneObject, child);
                    else Make(name, child, transform);
                }
                break;
            default:
                throw new SheetException(
                    value.Line,
                    "unknown word; there are: from, at, turn, scale, layer, tag, static, off, later, ring, inside, and components, which start with a capital");
        }
    }

    private static bool IsYes(Sheet value) => value.Text is "yes" or "true";

    private void AmendComponent(SceneObject target, string className, Sheet value, HashSet<Component> taken)
    {
        if (ClassTable.Find(className, typeof(Component)) is not { IsAbstract: false } type)
            throw new SheetException(value.Line, $"there is no component class '{className}'");

        Component? component = null;
        foreach (var there in target.Components)
            if (component is null && there.GetType() == type && !taken.Contains(there)) component = there;
        if (value is { Text: "none", IsQuoted: false })
        {
            if (component is not null) target.Forget(component);
            return;
        }
        if (component is null)
        {
            component = (Component)Activator.CreateInstance(type)!;
            target.AttachWithNeeds(component);
        }
        taken.Add(component);
        if (!value.IsMap || value.Entries.Count > 0) unfilled.Add((component, value));
    }

    /// <summary>An object of this file by the way to it from another.</summary>
    private SceneObject? Find(SceneObject around, string path)
    {
        Transform? at = around.Transform;
        var names = path.Split('/');
        int first = 0;
        if (names[0].Length == 0)
        {
            // From the top: a template's root is left out of the way, a scene has many roots.
            bool isScene = roots.Count > 1 || roots.Count == 0 || file.Publish is null;
            at = isScene ? roots.Find(r => r.Name == names[1])?.Transform : roots[0].Transform;
            first = isScene ? 2 : 1;
        }
        for (int i = first; i < names.Length && at is not null; i++)
        {
            string name = names[i];
            at = name switch { "" or "." => at, ".." => at.Parent, _ => Below(at, name) };
        }
        return at?.SceneObject;

        static Transform? Below(Transform parent, string name) => parent.ChildList.Find(c => c.Name == name);
    }

    private static string Way(Transform at) => at.Parent is null ? at.Name : $"{Way(at.Parent)}/{at.Name}";
}
