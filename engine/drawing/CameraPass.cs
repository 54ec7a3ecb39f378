/*
 * Culls the world for one camera and then draws it to the camera's target or the window. Find
 * gathers the renderers in view, Collect turns them into draw lists, and the inner Draw plays
 * those lists in a fixed order around the camera's own command lists. The list of visible
 * renderers and both draw lists are reused from camera to camera, so each must be refilled before
 * it is drawn. Components are told before culling, before drawing and after it, even without a
 * graphics device.
 */
using Silk.NET.OpenGL;

namespace Tidewick.Engine;

/// <summary>Draws one camera's picture: finds what it sees, then shadows, solid things, sky, contact patches and blended things.</summary>
internal sealed class CameraPass(WorldDrawing drawing)
{
    private const float WindowHeight = 1080f;

    /// <summary>Writing has to be so much bigger to be more than a smudge.</summary>
    private const float Legible = 2.5f;

    private static readonly Material PlainSky = new(Shader.Find("Sky")!);

    private readonly List<Renderer> visible = [];
    private readonly DrawList things = new();
    private readonly ContactPatches patches = new();

    public void Draw(Camera camera)
    {
        var calls = drawing.World.Calls;
        calls.TellCamera(camera, static (c, at) => c.OnBeforeCull(at));
        // Read only after the first call, so a camera moved or changed there is culled and drawn
        // from its new state.
        var view = camera.View;
        Find(camera, view);
        calls.TellCamera(camera, static (c, at) => c.OnBeforeDraw(at));
        if (drawing.Device is { } device) Draw(camera, view, device);
        calls.TellCamera(camera, static (c, at) => c.OnAfterDraw(at));
        visible.Clear();
    }

    private void Find(Camera camera, in CameraView view)
    {
        int frame = drawing.World.Clock.FrameCount;
        // The least ratio of half size to distance: 3 dots at 60 degrees give 3 * 2 / (1080 *
        // 1.732), about 0.0032, or 0.32 m at 100 m. Orthographic views don't shrink things with
        // distance, so they get 0.
        float smallest = camera.IsOrthographic ? 0f : camera.SmallestSeen * 2f / ((camera.Target?.Height ?? WindowHeight) * view.Projection[1, 1]);
        var room = drawing.World.Stage.SeenFrom(view.Eye);
        foreach (var renderer in drawing.World.Stage.Renderers)
        {
            int layer = renderer.SceneObject.Layer;
            if ((camera.Layers & (1 << layer)) == 0 || renderer.Shadows is ShadowMode.ShadowsOnly or ShadowMode.Unseen) continue;

            var box = renderer.Bounds;
            if ((room is { } seen && !seen.Intersects(box))
                || !view.Sees(box)
                || IsTooFar(box, camera.LayerDistances[layer], view.Eye)
                || box.IsSmallerThan(renderer is Text ? smallest * Legible : smallest, view.Eye))
            {
                continue;
            }

            renderer.SeenInFrame = frame;
            visible.Add(renderer);
        }
    }

    private void Draw(Camera camera, in CameraView view, GraphicsDevice device)
    {
        var canvas = device.Canvas;
        var before = canvas.Keep();
        var surface = camera.Target != null ? camera.Target!.SurfaceOn(device) : device.Screen;
        var values = drawing.ValuesFor(view, surface);
        var look = SceneLook.Active;
        float reach = look.shadowReach * drawing.ShadowReach;
        // Has to come before the canvas takes the values, since it may change them through the
        // reference.
        if (reach > 0 && values.ShadowStrength > 0) drawing.ShadowMap.Prepare(drawing.World, camera, look, reach, ref values);
        Collect(camera, view);

        var part = camera.Viewport;
        canvas.DrawInto(surface);
        canvas.SetViewport((int)(part.x * surface.Width), (int)(part.y * surface.Height), (int)(part.width * surface.Width), (int)(part.height * surface.Height));
        canvas.Use(values);
        Clear(camera, surface, device);
        if (!camera.IsSmooth) device.Gl.Disable(EnableCap.Multisample);
        drawing.ShadowMap.Bind();

        camera.RunCommands(CameraMoment.BeforeSolid);
        things.Draw(device, 0, RenderQueue.Transparent);
        if (camera.Clear == ClearMode.Sky) device.Canvas.Cover(SceneLook.Sky.Alive ?? PlainSky);
        camera.RunCommands(CameraMoment.AfterSolid);
        // The patches read the depth of the solid things, so they follow those, and come before
        // blended things, which they must not darken.
        patches.Draw(device, surface);
        // A copy, so blended things can read the depth while the target's own stays in use for
        // testing. It holds what was drawn up to here, the AfterSolid commands included.
        if (camera.HasDepthTexture && surface.Depth != 0) device.Canvas.BindDepth(surface.CopyDepth());
        camera.RunCommands(CameraMoment.BeforeBlended);
        things.Draw(device, RenderQueue.Transparent);
        device.Canvas.BindDepth(0);
        camera.RunCommands(CameraMoment.AfterAll);
        device.Gl.Enable(EnableCap.Multisample);
        canvas.Restore(before);
    }

    /// <summary>Asks everything visible what it looks like: now, since materials may have been switched for this camera.</summary>
    private void Collect(Camera camera, in CameraView view)
    {
        things.Begin(view.Eye);
        (things.OverrideShader, things.SolidOverrideShader) = (camera.OverrideShader, camera.SolidOverrideShader);
        patches.Begin(view.Eye);
        foreach (var renderer in visible)
        {
            // A component may have switched it off in OnBeforeDraw, after it was found.
            if (!renderer.IsRunning) continue;

            renderer.Show(things);
            if (renderer is MeshRenderer thing) patches.Add(thing);
        }
        // Loose meshes skip Find: only their layer is checked, not the view, room or distance.
        foreach (var loose in drawing.World.Stage.LooseMeshes)
            if ((camera.Layers & (1 << loose.Layer)) != 0)
                things.Add(loose.Mesh, loose.SubMesh, loose.Material, loose.Place, loose.Values, 0, null, loose.Number);
        things.Finish(drawing.Device!);
        patches.Finish(drawing.Device!);
    }

    private static void Clear(Camera camera, Surface surface, GraphicsDevice device)
    {
        var mask = camera.Clear switch
        {
            ClearMode.Nothing => (ClearBufferMask)0,
            ClearMode.DepthOnly => ClearBufferMask.DepthBufferBit,
            _ => ClearBufferMask.DepthBufferBit | ClearBufferMask.ColorBufferBit,
        };
        if (mask == 0) return;

        var (gl, part, color) = (device.Gl, camera.Viewport, camera.ClearColor);
        // OpenGL's clear ignores the viewport but heeds the scissor, which keeps the rest of the
        // target intact.
        if (part != new Rect(0, 0, 1, 1)) gl.Enable(EnableCap.ScissorTest);
        gl.Scissor((int)(part.x * surface.Width), (int)(part.y * surface.Height), (uint)(part.width * surface.Width), (uint)(part.height * surface.Height));
        // With depth writing off, the clear would leave the old depth in place.
        device.State.WriteDepth(true);
        gl.ClearColor(color.r, color.g, color.b, color.a);
        gl.Clear(mask);
        gl.Disable(EnableCap.ScissorTest);
    }

    /// <summary>
    /// Compares squares to spare a root: a limit of 50 drops boxes beyond 2500. A limit of 0 drops
    /// nothing.
    /// </summary>
    private static bool IsTooFar(in Bounds box, float limit, Vector3 eye) => limit > 0 && box.DistanceSquared(eye) > limit * limit;
}
