/*
 * Walks a tree of parts and gives their surfaces to a MeshPainter and their bones to a Skeleton.
 * Build makes a fresh builder for one model. Add goes through a part's copies, and AddOne handles
 * the bites, the shape or bone, the parts inside and last the model it uses, which leads back to
 * Add. Place, paint, detail, bone, mirrors and bites go down this path as values, while painter,
 * skeleton, open models and random numbers are shared by the whole build. A SheetException ends
 * only the part whose Add catches it.
 */
namespace Tidewick.Engine;

/// <summary>Builds a mesh from a model written as text; <c>content/Models/README.md</c> teaches the notation.</summary>
/// <remarks>Runs on any thread. A part that can't be built is reported and left out.</remarks>
internal sealed class ModelBuilder
{
    private readonly Func<ContentFile, string, ContentFile?> find;
    private readonly MeshPainter painter;
    private readonly Skeleton skeleton = new();
    private readonly Stack<ContentFile> open = [];
    /// <summary>
    /// Each draw shifts those after it, so a new or reordered draw changes the meshes of existing
    /// texts. ModelLibrary's BuilderVersion must then go up, or the kept files still show the old
    /// ones.
    /// </summary>
    private readonly Random random = new(7); // the same text always gives the same model
    /// <summary>
    /// Raised by Fault only. ModelLibrary keeps no mesh on the disk that was built with faults.
    /// </summary>
    private bool hasFaults;

    private ModelBuilder(Palette palette, Func<ContentFile, string, ContentFile?> find)
    {
        this.find = find;
        painter = new MeshPainter(palette);
    }

    /// <param name="find">The text of another model, by the name that one model knows it under.</param>
    public static Mesh Build(ContentFile model, Palette palette, Func<ContentFile, string, ContentFile?> find, out bool isWhole)
    {
        var builder = new ModelBuilder(palette, find);
        var root = new PartText(model, model.Sheet, "");
        builder.open.Push(model);
        builder.Add(root, Matrix4x4.Identity, new Setting(Paint.Plain, 1, 0, 0, []));
        var mesh = builder.painter.ToMesh(model.Name, builder.skeleton.Bones);
        // No Add catches a SheetException here: it goes on to the caller, and ModelLibrary reports
        // it and gives an empty mesh.
        if (builder.painter.IsEmpty) builder.Fault(root, model.Sheet.Line, "the model has nothing to show");
        else Shade.Bake(mesh, root.Number("shade", 1), root.Flag("stands", true));
        isWhole = !builder.hasFaults;
        return mesh;
    }

    /// <summary>What a part takes over from the one around it.</summary>
    /// <param name="Detail">Below 1 the same shapes have fewer triangles.</param>
    /// <param name="Bone">What moves the part if it names no bone of its own.</param>
    /// <param name="Mirrors">How many mirrors it stands behind.</param>
    /// <param name="Bites">What is missing, in the whole model's space.</param>
    private readonly record struct Setting(Paint Paint, float Detail, int Bone, int Mirrors, Bites.Ball[] Bites);

    private void Add(PartText part, Matrix4x4 around, Setting setting)
    {
        try
        {
            foreach (var (word, value) in part.UnknownWords) Fault(part, value.Line, $"'{word}' means nothing in a model");
            // Multiplies on the way down: 0.5 inside 0.5 builds at a quarter.
            setting = setting with { Detail = setting.Detail * part.Number("detail", 1) };
            int copies = part.Count("n", 1);
            for (int i = 0; i < copies; i++)
            {
                // The copy's step or turn is applied after the part's own placement, so in a ring
                // "at" sets the distance from the middle.
                var place = Copy(part, i, copies) * Placement(part);
                // A single copy keeps its paint and draws no number; several get 0.96 to 1.04 by
                // default.
                float tint = copies == 1 ? 1 : 1 + (part.Number("tint", 0.08f) * (random.NextSingle() - 0.5f));
                var painted = setting with { Paint = setting.Paint.With(part, painter.Palette, tint) };
                AddOne(part, around * place, painted);
                // The same place and tint as the first, reflected in x of the space around the
                // part. Counting the mirrors lets Side swap left and right in bone names; two
                // mirrors cancel out. Parts inside draw their random numbers anew.
                if (part.Flag("mirror", false)) AddOne(part, around * Mirror * place, painted with { Mirrors = setting.Mirrors + 1 });
            }
        }
        catch (SheetException fault)
        {
            // The loop ends with the fault: copies after it are left out, while what the painter
            // already has stays.
            Fault(part, fault.Line, fault.Message);
        }
    }

    private void Fault(PartText part, int line, string message)
    {
        hasFaults = true;
        part.File.Fault(line, part.Way, message);
    }

    private void AddOne(PartText part, Matrix4x4 place, Setting setting)
    {
        // Brought into the whole model's space, so that parts inside, each with its own place, are
        // bitten by the same balls. The shape below needs them, so they come first.
        if (part["bites"] is { } bites)
            setting = setting with { Bites = [.. setting.Bites, .. bites.Items.Select(b => new Bites.Ball(place.Point(b.Vector), b.At(3) * Scale(place)))] };
        if (part.Shape is { } shape) setting = setting with { Bone = AddShape(part, shape, place, setting) };
        else if (part["bone"] is { } bone)
            setting = setting with { Bone = skeleton.Add(Side(bone.Text, setting), setting.Bone, place.Position, Turn(place)) };

        foreach (var inner in part.Parts) Add(inner, place, setting);
        if (part["use"] is { } use) AddModel(part, use, place, setting);
    }

    private void AddModel(PartText part, Sheet use, Matrix4x4 place, Setting setting)
    {
        var model = find(part.File, use.Text) ?? throw new SheetException(use.Line, $"there is no model '{use.Text}'");
        // Only open models count: if a uses b and b uses a, the inner a is refused, but one model
        // may stand twice side by side.
        if (open.Contains(model)) throw new SheetException(use.Line, $"'{use.Text}' would be inside itself");

        open.Push(model);
        // Paint that the user names wins over the model's own, but not over that of the parts inside.
        Add(new PartText(model, model.Sheet, "").With(part.Paint), place, setting);
        // Reached after a SheetException inside too, since Add catches it itself.
        open.Pop();
    }

    /// <summary>Returns the bone that moves the shape's far end: what is attached there goes along.</summary>
    private int AddShape(PartText part, (string Kind, Sheet Measures) shape, Matrix4x4 place, Setting setting)
    {
        var surface = BuildShape(part, shape, setting.Detail);
        int[][] chains = Chains(part, surface, place, setting);
        var shapes = part.Variants.Select(s => Variant(part, s.Key, s.Value, surface, place, setting)).ToArray();
        float seam = MathF.Max(0.01f, part.Number("seam", 0.3f));
        if (setting.Bites.Length > 0)
        {
            // Bites go back into the surface's own space, as it isn't placed yet: at size 2 a
            // radius of 0.1 becomes 0.05.
            var inside = place.Inverse;
            (surface, var cut) = Bites.Take(surface, [.. setting.Bites.Select(b => new Bites.Ball(inside.Point(b.At), b.Radius / Scale(place)))]);
            // The cut faces hang on the first bone of the first chain alone and take part in no
            // blend shape.
            if (cut is not null) painter.Add(cut, place, setting.Paint.Flesh, [[chains[0][0]]], seam, []);
        }
        painter.Add(surface, place, setting.Paint, chains, seam, shapes);
        return chains[0][^1];
    }

    /// <summary>The same shape with some settings changed, for the mesh to turn into.</summary>
    private (string Name, BareShape Surface, Matrix4x4 Place) Variant(
        PartText part, string name, Sheet changes, BareShape surface, Matrix4x4 place, Setting setting)
    {
        var changed = part.With(changes);
        var variant = BuildShape(changed, changed.Shape!.Value, setting.Detail);
        // The painter pairs the two by point and corner number, so the counts have to agree.
        if (variant.Points.Count != surface.Points.Count || variant.Faces.Count != surface.Faces.Count)
            throw new SheetException(changes.Line, $"shape '{name}' has other points than the part: it may move them, not add any");

        // place already ends with the part's own placement, which is taken off on the right before
        // the changed one goes on. Calling Copy again instead would draw new random numbers.
        return (name, variant, place * Placement(part).Inverse * Placement(changed));
    }

    private int[][] Chains(PartText part, BareShape surface, Matrix4x4 place, Setting setting)
    {
        // No bone takes the one from around, a word adds one bone at the part's place, and a list
        // lays bones along the strands.
        if (part["bone"] is not { } bone) return [[setting.Bone]];
        if (!bone.IsList) return [[skeleton.Add(Side(bone.Text, setting), setting.Bone, place.Position, Turn(place))]];

        // [a b] is one chain, [[a b] [c d]] one for each strand.
        var lists = bone.Items.Count > 0 && bone.Items[0].IsList ? bone.Items : [bone];
        // A shape without strands gets a straight one, from its lowest to its highest y.
        if (surface.Strands.Count == 0) surface.Strands.Add([new(0, surface.Low.y, 0), new(0, surface.High.y, 0)]);
        // A single list is let through for several strands and then runs along the first.
        if (lists.Count != 1 && lists.Count != surface.Strands.Count)
            throw new SheetException(bone.Line, $"bone: {lists.Count} lists for {surface.Strands.Count} strands");

        int[][] chains = new int[lists.Count][];
        for (int i = 0; i < lists.Count; i++)
        {
            // Strands can have their backs on different sides, like fingers and a thumb.
            var up = part["up"] is not { } ups ? Vector3.Up : ups.Items[0].IsList ? ups.Items[Math.Min(i, ups.Items.Count - 1)].Vector : ups.Vector;
            chains[i] = skeleton.AddChain([.. lists[i].Items.Select(b => Side(b.Text, setting))], setting.Bone, surface.Strands[i], up, place);
        }
        return chains;
    }

    private static BareShape BuildShape(PartText part, (string Kind, Sheet Measures) shape, float detail)
    {
        var (kind, measures) = shape;
        var surface = kind switch
        {
            "box" => SolidShapes.Box(measures.Vector, part.Number("round", 0.01f), part.Count("cuts", 0)),
            "ball" => SolidShapes.Ball(measures.Vector, Sides(16)),
            "turn" => SolidShapes.Turned(Outline.Read(measures, isClosed: false), Sides(20), part["lobes"]?.At(0) ?? 0, part["lobes"]?.At(1) ?? 0, StripesAlong(part)),
            "slab" => SolidShapes.Slab(Outline.Read(measures, isClosed: true), part.Number("high", 0.02f), part.Number("round", 0.004f)),
            "tube" => ReadTube(part, measures, Sides(8)).Build(),
            _ => ReadMelt(part, measures, detail).Build(),
        };
        if (part["bend"] is { } bend)
        {
            int axis = bend.Items.Count == 2 ? "xyz".IndexOf(bend.Items[0].Text, StringComparison.Ordinal) : -1;
            if (axis < 0) throw new SheetException(bend.Line, "bend is an axis and degrees: [x 30]");
            surface.Bend(axis, bend.At(1));
        }
        return surface;

        int Sides(int usual)
        {
            // Stripes around need sides that they divide evenly.
            bool isExact = part["stripes"] is { Items: [_, { Text: "around" }, ..] };
            // Half the detail turns 16 sides into 8, but 8 into 5, the fewest allowed.
            return Math.Max(5, (int)MathF.Round(part.Number("sides", usual) * (isExact ? 1 : detail)));
        }
    }

    private static float StripesAlong(PartText part) => part["stripes"] is { Items: [var count, { Text: "along" }, ..] } ? count.Number : 0;

    private static Tube ReadTube(PartText part, Sheet knots, int sides)
    {
        if (knots.Items.Count < 2) throw new SheetException(knots.Line, "a tube needs at least two points");

        // Steps goes by the gap between two knots: 12 stripes along 4 knots, so 3 gaps, need 4,
        // which beats the usual 3.
        return new()
        {
            Knots = [.. knots.Items.Select(k => k.Vector)],
            Radii = part["r"]?.Numbers is { Length: > 0 } radii ? radii : throw new SheetException(knots.Line, "a tube needs r, its radius"),
            Sides = sides,
            // Each stripe needs a ring of its own.
            Steps = Math.Max(Math.Max(1, part.Count("steps", 3)), (int)MathF.Ceiling(StripesAlong(part) / (knots.Items.Count - 1))),
            IsLoop = part.Flag("loop", false),
            Flat = part.Number("flat", 1),
            Up = part.Vector("up", Vector3.Up),
            Cap = part.Number("cap", 1),
        };
    }

    private static Melt ReadMelt(PartText part, Sheet strands, float detail)
    {
        var beads = strands.Items.Select(strand => strand.Items.Select(b => new Melt.Bead(b.Vector, b.At(3))).ToArray()).ToArray();
        if (beads.Length == 0 || beads.Any(s => s.Length == 0))
            throw new SheetException(strands.Line, "melt is a list of strands, and each a list of beads [x y z radius]");

        // Detail 0.5 doubles the usual cell from 0.008 to 0.016, for a coarser skin.
        var melt = new Melt(beads, part.Number("soft", 0.01f), part.Number("cell", 0.008f) / detail);
        return melt.IsTooFine ? throw new SheetException(strands.Line, "cell is too small for a skin of this size") : melt;
    }

    /// <summary>
    /// A mean over the three axes, as a ball has only one radius: size [1 1 8] gives 2. Abs,
    /// because a mirror makes the determinant negative.
    /// </summary>
    private static float Scale(in Matrix4x4 place) => MathF.Cbrt(MathF.Abs(place.Determinant));

    /// <summary>
    /// The negative determinant this brings is what tells MeshPainter to turn the triangles round.
    /// </summary>
    private static Matrix4x4 Mirror => Matrix4x4.PositionRotationScale(Vector3.Zero, Quaternion.Identity, new(-1, 1, 1));

    private static Matrix4x4 Placement(PartText part)
    {
        var size = part["size"] is not { } s ? Vector3.One : s.IsList ? s.Vector : Vector3.One * s.Number;
        return Matrix4x4.PositionRotationScale(part.Vector("at", Vector3.Zero), Quaternion.Euler(part.Vector("rot", Vector3.Zero)), size);
    }

    /// <summary>Copies stand in a row (a step) or a ring (degrees in all), loosened by "vary".</summary>
    private Matrix4x4 Copy(PartText part, int i, int copies)
    {
        // Divided by the copies, not the gaps, so a full ring doesn't end on its start: 360 with 6
        // copies gives 0, 60 and so on to 300.
        float vary = part.Number("vary", 0), degrees = i * part.Number("ring", 0) / copies;
        // With vary 0.2 the size is 0.9 to 1.1 and the turn is off by up to 4 degrees. At 0
        // nothing is drawn.
        float size = vary == 0 ? 1 : 1 + (vary * (random.NextSingle() - 0.5f));
        if (vary != 0) degrees += vary * 40 * (random.NextSingle() - 0.5f);
        var turn = Quaternion.Euler(0, degrees, 0);
        // The turn is applied to the step as well, so row and ring together make a spiral.
        return Matrix4x4.PositionRotationScale(turn * (part.Vector("row", Vector3.Zero) * i), turn, Vector3.One * size);
    }

    /// <summary>Behind a mirror, left bones become right ones.</summary>
    private static string Side(string bone, Setting setting) =>
        setting.Mirrors % 2 == 0 ? bone
        : bone.Contains("left", StringComparison.Ordinal) ? bone.Replace("left", "right", StringComparison.Ordinal)
        : bone.Replace("right", "left", StringComparison.Ordinal);

    /// <summary>
    /// Takes only two directions from the place: sizes drop out, and a mirrored place still gives a
    /// plain rotation.
    /// </summary>
    private static Quaternion Turn(Matrix4x4 place) => Quaternion.LookRotation(place.Vector(Vector3.Forward), place.Vector(Vector3.Up));
}
