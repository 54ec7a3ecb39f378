using Silk.NET.OpenGL;

namespace Tidewick.Engine;

/// <summary>How far the sun's light gets: a fine map around the viewer and, unless drawing is lean, a coarse one of the wider surroundings beside it.</summary>
internal sealed unsafe class ShadowMap : OnCard
{
    private const float Depth = 40f, FarReach = 6f;

    private readonly DrawList casters = new();
    private readonly uint texture, framebuffer;
    private readonly int parts;

    // What the map holds: it serves several cameras as long as they would see the same.
    private int frame = -1, frameOfNear = -1, frameOfFar = -1, version;
    private int layers, castersLayers;
    private Vector3 center, centerOfFar;
    private Matrix4x4 near, far;

    /// <summary>The shadows of smaller things are dots from where the viewer stands: half their size
    /// for each metre away, in the fine and in the coarse map.</summary>
    private const float SmallestNear = 0.024f, SmallestFar = 0.055f;

    /// <summary>What throws its shadow into this share of the fine part is left out of the coarse one. The shader changes
    /// over a little before the edge, and between two turns the fine part moves on.</summary>
    private const float UsuallyWithin = 0.94f, TurnsWithin = 0.84f;

    /// <summary>In frames: a second picture that comes so often makes the parts take turns, and so old gets the coarse one.
    /// Whatever is older than that by far has gone undrawn for another reason, and both are drawn.</summary>
    private const int FramesOfTurns = 3, FramesOfFar = 5, OldestInTurns = 12;

    /// <summary>In a map of this size; in a coarser one, larger things are dots already.</summary>
    private const float FineSize = 2048f;

    public ShadowMap(GraphicsDevice device, int size, int parts) : base(device)
    {
        (Size, this.parts) = (size, parts);
        texture = Gl.GenTexture();
        Device.State.Edit(texture);
        Gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.DepthComponent24, (uint)(size * parts), (uint)size, 0, PixelFormat.DepthComponent, PixelType.UnsignedInt, null);
        Set(TextureParameterName.TextureMinFilter, GLEnum.Linear);
        Set(TextureParameterName.TextureMagFilter, GLEnum.Linear);
        Set(TextureParameterName.TextureWrapS, GLEnum.ClampToEdge);
        Set(TextureParameterName.TextureWrapT, GLEnum.ClampToEdge);
        Set(TextureParameterName.TextureCompareMode, GLEnum.CompareRefToTexture);
        Set(TextureParameterName.TextureCompareFunc, GLEnum.Lequal);

        uint current = (uint)Gl.GetInteger(GLEnum.DrawFramebufferBinding);
        framebuffer = Gl.GenFramebuffer();
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
        Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, texture, 0);
        Gl.DrawBuffer(DrawBufferMode.None);
        Gl.ReadBuffer(ReadBufferMode.None);
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, current);

        void Set(TextureParameterName name, GLEnum value) => Gl.TexParameter(TextureTarget.Texture2D, name, (int)value);
    }

    public int Size { get; }

    /// <summary>Where the map should lie for a camera: around what is before it.</summary>
    public static Vector3 CenterFor(Camera camera, float reach)
    {
        var ahead = camera.Transform.Forward;
        return camera.Transform.Position + (new Vector3(ahead.x, 0, ahead.z).Normalized * reach * 0.4f) + Vector3.Down;
    }

    /// <summary>Draws the map for a camera, unless it holds the right one already, and tells the shaders of it.</summary>
    public void Prepare(World world, Camera camera, SceneLook look, float reach, ref FrameValues values)
    {
        // There is one map, around the player: screens, mirrors and photos make do with it.
        if (Camera.Main is { } main) camera = main;
        var wanted = CenterFor(camera, reach);
        var (stage, now) = (world.Stage, world.Clock.PictureCount);
        bool isRight = ((layers ^ camera.Layers) & castersLayers) == 0;
        // Two pictures in a frame are dear enough: beside a photo, the shadows of the last frames serve both. While a small screen
        // takes its picture every few frames, the map's parts are drawn in turns between them.
        bool takesTurns = isRight && now - stage.FrameOfExtraPicture < FramesOfTurns && Math.Min(frameOfNear, frameOfFar) >= now - OldestInTurns
            && Vector3.Distance(center, wanted) < reach * 0.25f;
        bool isNew = isRight && frame == now && (takesTurns || (version == stage.ShadowVersion && center == wanted));
        if (!isNew && !(takesTurns && stage.FrameOfExtraPicture == now))
        {
            bool isTurnOfFar = takesTurns
                && parts > 1
                && (frameOfFar <= now - FramesOfFar || Vector3.Distance(centerOfFar, center) > reach * (1f - TurnsWithin));
            (frame, version, layers) = (now, stage.ShadowVersion, camera.Layers);
            if (!takesTurns) castersLayers = 0;
            var eye = camera.Transform.Position;
            Begin();
            if (!isTurnOfFar)
            {
                (frameOfNear, center) = (now, wanted);
                near = Draw(stage, values, eye, reach, 0);
            }
            if (isTurnOfFar || !takesTurns || parts == 1) (frameOfFar, centerOfFar) = (now, center);
            if (parts > 1 && frameOfFar == now)
                far = Draw(stage, values, eye, reach * FarReach, 1, inner: near, within: takesTurns ? TurnsWithin : UsuallyWithin);
            End();
        }
        (values.WorldToNearShadow, values.WorldToFarShadow) = (near, far);
        (values.NearTexel, values.FarTexel) = (reach * 2f / Size, reach * FarReach * 2f / Size);
        values.ShadowSpread = look.shadowSoftness / Size;
    }

    /// <summary>Draws into the map from here on.</summary>
    public void Begin()
    {
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
        Gl.Viewport(0, 0, (uint)(Size * parts), (uint)Size);
        Device.State.WriteDepth(true);
        // What stands between the map's near end and the sun still throws its shadow.
        Gl.Enable(EnableCap.DepthClamp);
    }

    public void End() => Gl.Disable(EnableCap.DepthClamp);

    /// <summary>Lets shaders read it.</summary>
    public void Bind()
    {
        Device.State.Bind(CardShader.ShadowUnit, texture);
    }

    public override void Free()
    {
        Gl.DeleteFramebuffer(framebuffer);
        Device.State.DeleteTexture(texture);
    }

    /// <param name="stage">Whose things throw shadows.</param>
    /// <param name="values">Know where the sun stands.</param>
    /// <param name="eye">From where the shadows are seen.</param>
    /// <param name="reach">How far the part reaches from its middle.</param>
    /// <param name="part">Its place in the map.</param>
    /// <param name="inner">A finer part: what throws its shadow on that alone is left out.</param>
    /// <param name="within">The share of the finer part that counts.</param>
    private Matrix4x4 Draw(Stage stage, FrameValues values, Vector3 eye, float reach, int part, Matrix4x4? inner = null, float within = 0f)
    {
        // Moving by whole texels keeps the shadows' edges still while the viewer moves.
        var turn = Quaternion.LookRotation(-values.ToSun);
        var local = turn.Inverse * center;
        float texel = reach * 2f / Size;
        local = new Vector3(MathF.Round(local.x / texel) * texel, MathF.Round(local.y / texel) * texel, local.z);
        var worldToLight = Matrix4x4.PositionRotationScale(turn * local, turn, Vector3.One).Inverse;
        var view = new CameraView(worldToLight, Projections.Orthographic(-reach, reach, -reach, reach, -Depth, Depth));

        float smallest = (inner is null ? SmallestNear : SmallestFar) * FineSize / Size;
        casters.Begin(view.Eye, forShadows: true);
        foreach (var renderer in stage.Renderers)
        {
            if (!renderer.ThrowsShadow || !view.Sees(renderer.Bounds, upToNear: false)) continue;
            if (renderer.Bounds.IsSmallerThan(smallest, eye) || (inner is { } finer && IsWithin(finer, within, renderer.Bounds))) continue;

            int layer = 1 << renderer.SceneObject.Layer;
            castersLayers |= layer;
            if ((layers & layer) == 0) continue;

            casters.ShowsBothSides = renderer.Shadows == ShadowMode.TwoSided;
            renderer.Show(casters);
        }
        casters.Finish(Device);
        values.SetView(view, Size, Size);
        Device.Canvas.Use(values);
        Gl.Viewport(part * Size, 0, (uint)Size, (uint)Size);
        Gl.Enable(EnableCap.ScissorTest);
        Gl.Scissor(part * Size, 0, (uint)Size, (uint)Size);
        if (!Device.OnlyCounts) Gl.Clear(ClearBufferMask.DepthBufferBit);
        Gl.Disable(EnableCap.ScissorTest);
        casters.Draw(Device);

        // From clip space (-1 to 1) to this part of the map (0 to 1).
        var toMap = Matrix4x4.PositionRotationScale(new Vector3((0.5f + part) / parts, 0.5f, 0.5f), Quaternion.Identity, new Vector3(0.5f / parts, 0.5f, 0.5f));
        return toMap * view.WorldToClip;
    }

    /// <summary>A shadow lies just where its thing does, seen from the sun.</summary>
    private bool IsWithin(in Matrix4x4 toMap, float share, in Bounds box)
    {
        float half = share / 2f;
        var footprint = box.Transformed(toMap);
        return MathF.Abs(footprint.center.x - (0.5f / parts)) + footprint.extents.x < half / parts
            && MathF.Abs(footprint.center.y - 0.5f) + footprint.extents.y < half;
    }
}
