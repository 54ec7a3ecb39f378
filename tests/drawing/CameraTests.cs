/*
 * Tests what cameras show and what they tell about it. Tests marked as drawing use a Picture, a
 * hidden window of 64 by 32 pixels, and compare the colour of single pixels; they are skipped
 * where no graphics device opens. The others pass null for the device, or need no drawing at all,
 * and check visibility or plain geometry. Both kinds advance by steps of the world: a change to a
 * camera or an object shows only after the next one, which Draw takes itself, while Seen and In
 * read what is already there.
 */
namespace Tidewick.Tests;

public class CameraTests
{
    [DrawingFact]
    public void HidingForOneCameraHidesInItsPictureAlone()
    {
        using var picture = new Picture();
        var screen = new RenderTarget(64, 32);
        // One camera draws into the window, the other into the target, both in the same step; Draw
        // must therefore come before In.
        var (own, other) = (picture.Camera(), picture.Camera(screen));
        var square = picture.Square(Picture.Red);
        square.Add<HiddenFrom>().Camera = other;

        Assert.Equal(Picture.Red, picture.Draw());
        Assert.Equal(Color.Black, Picture.In(screen));

        square.Get<HiddenFrom>().Camera = own;
        Assert.Equal(Color.Black, picture.Draw());
        Assert.Equal(Picture.Red, Picture.In(screen));
    }

    [DrawingFact]
    public void CameraSwitchedOnInAFrameCallDrawsInThatFrame()
    {
        using var picture = new Picture();
        picture.Square(Picture.Red);
        var camera = picture.Camera();
        camera.Enabled = false;
        // With its only camera off, the window isn't red; this shows that the red below comes from
        // the switch.
        Assert.NotEqual(Picture.Red, picture.Draw());

        // Draw takes a single step, in which the component turns the camera on; a camera that
        // waited for the next frame would fail here.
        picture.World.Make<Switch>().Camera = camera;
        Assert.Equal(Picture.Red, picture.Draw());
    }

    /// <summary>
    /// Mirroring in x reverses the order of the corners but not the side that faces the camera, so
    /// the front must stay. Mirroring in x and z together equals half a turn and shows the back;
    /// mirroring in z plus half a turn leaves just a mirror in x, and the front shows again.
    /// </summary>
    [DrawingTheory] // the object's scale, its turn about y, whether its front shows
    [InlineData(1, 1, 0, true)]
    [InlineData(-1, 1, 0, true)]
    [InlineData(1, 1, 180, false)]
    [InlineData(1, -1, 180, true)] // a mirror image that is also turned round
    [InlineData(-1, -1, 0, false)]
    public void MirroredThingsKeepTheirFront(float scaleX, float scaleZ, float turn, bool isSeen)
    {
        using var picture = new Picture();
        picture.Camera();
        var place = picture.Square(Picture.Red).Transform;
        (place.LocalScale, place.LocalEulerAngles) = (new Vector3(scaleX, 1, scaleZ), new Vector3(0, turn, 0));

        Assert.Equal(isSeen ? Picture.Red : Color.Black, picture.Draw());
    }

    /// <summary>
    /// The square stands at z = 5 and the middle pixel is read. The plane turns about its point
    /// straight ahead, so its tilt changes nothing there: with 4 and 60 degrees the square's middle
    /// lies 0.5 m beyond the plane, with 6 and -60 it lies 0.5 m before it and is cut away.
    /// </summary>
    [DrawingTheory] // where the plane lies ahead, how much it is askew, what is seen beyond
    [InlineData(4, 0, true)]
    [InlineData(6, 0, false)]
    [InlineData(4, 60, true)]
    [InlineData(6, -60, false)]
    public void ViewBeginsAtAPlane(float ahead, float turn, bool isSeen)
    {
        using var picture = new Picture();
        var camera = picture.Camera();
        (camera.IsOrthographic, camera.NearPlane) = (false, new Plane(Quaternion.Euler(0, turn, 0) * Vector3.Forward, new Vector3(0, 0, ahead)));
        picture.Square(Picture.Red);

        Assert.Equal(isSeen ? Picture.Red : Color.Black, picture.Draw());
    }

    [DrawingFact]
    public void SkyStaysWhereItIsBeyondAPlaneAskew()
    {
        using var picture = new Picture();
        var camera = picture.Camera();
        (camera.IsOrthographic, camera.Clear) = (false, ClearMode.Sky);
        // Taken before the plane is set, as the measure for the second round.
        var sky = Corners();
        camera.NearPlane = new Plane(Quaternion.Euler(20, 50, 0) * Vector3.Forward, new Vector3(0, 0, 2));

        foreach (var (seen, real) in Corners().Zip(sky))
        {
            Assert.Equal(real.r, seen.r, 0.02f);
            Assert.Equal(real.b, seen.b, 0.02f);
        }

        Color[] Corners()
        {
            // The step makes a new picture, and the five readings after it all come from that one:
            // near each corner, where the view spans -2 to 2 across and -1 to 1 upwards, and in
            // the middle.
            picture.World.Step();
            return [picture.Seen(-1.8f, -0.9f), picture.Seen(-1.8f, 0.9f), picture.Seen(1.8f, 0.9f), picture.Seen(1.8f, -0.9f), picture.Seen()];
        }
    }

    [DrawingTheory]
    [InlineData(Quality.Lean)]
    [InlineData(Quality.Full)]
    public void BlendedThingsCanReadHowFarTheSolidOnesAre(Quality quality)
    {
        using var picture = new Picture();
        picture.Drawing.Quality = quality;
        var camera = picture.Camera();
        (camera.HasDepthTexture, camera.Near, camera.Far) = (true, 0, 10);
        picture.Square(Picture.Red, z: 5);
        var depth = new Shader(
            "Depth",
            "#pragma queue Transparent\nuniform sampler2D _DepthTexture;\nvoid main() { result = vec4(vec3(texture(_DepthTexture, gl_FragCoord.xy * pixels.zw).r), 1); }");
        picture.Square(Picture.Green, z: 2).SharedMaterial = new Material(depth);

        // The solid square at 5 m, between 0 and 10, reads as 0.5, since depth is linear in an
        // orthographic view. The square that reads it stands at 2 m; had it entered the depth
        // texture itself, the result would be 0.2.
        Assert.Equal(0.5f, picture.Draw().r, 0.01f);
    }

    /// <summary>
    /// At 5 m a view of 60 degrees reaches about 2.89 m up. The thing extends 0.5 m each way, so
    /// with its middle at 3.2 its lower edge is at 2.7. A layer distance of 0 sets no limit of its
    /// own.
    /// </summary>
    [Theory] // where the thing is, how far its layer is seen, whether the camera sees it
    [InlineData(0, 0, 5, 0, true)]
    [InlineData(0, 0, -5, 0, false)]
    [InlineData(20, 0, 5, 0, false)]
    [InlineData(0, 3.2f, 5, 0, true)] // its lower edge reaches into view
    [InlineData(0, 0, 50, 30, false)]
    [InlineData(0, 0, 20, 30, true)]
    [InlineData(0, 0, 2000, 0, false)] // beyond the far plane
    public void ThingsHearWhetherTheyAreSeen(float x, float y, float z, float layerDistance, bool isSeen)
    {
        // Also without anything that could draw.
        using var world = new TestWorld();
        using var drawing = new WorldDrawing(World.Current, null);
        var camera = world.Make<Camera>();
        camera.FieldOfView = 60;
        camera.LayerDistances[0] = layerDistance;
        var thing = world.Make<MeshRenderer>("Thing", new Vector3(x, y, z));
        thing.Mesh = new Mesh { Bounds = new Bounds(Vector3.Zero, Vector3.One * 0.5f) };
        var watcher = thing.Add<Watcher>();

        world.Step(3);
        // Three steps but one call: a thing hears of changes, not of every frame, and one that was
        // never seen isn't told that it is unseen.
        Assert.Equal((isSeen, isSeen ? 1 : 0, 0), (thing.IsVisible, watcher.Seen, watcher.Unseen));

        camera.Enabled = false;
        world.Step(2);
        // Only a thing that had been seen hears that it no longer is, hence as many calls of one
        // kind as of the other: 1 and 1, or 0 and 0.
        Assert.Equal((false, watcher.Seen), (thing.IsVisible, watcher.Unseen));
    }

    [Fact]
    public void AClosedRoomHidesTheWorldUntilItsDoorOpens()
    {
        using var world = new TestWorld();
        using var drawing = new WorldDrawing(World.Current, null);
        var camera = world.Make<Camera>();
        var door = new SceneObject("Door").Transform;
        // The second value of the bounds is half their size, so the room reaches from -2 to 2: the
        // cube at 1.5 is in it, the one at 5 is not, and the camera starts inside at the origin.
        new SceneObject("Room").Add(new ClosedRoom { Area = new(Vector3.Zero, Vector3.One * 2f), Door = door });
        var (inside, outside) = (Cube(1.5f), Cube(5f));
        Assert.Equal((true, false), Seen());

        door.LocalEulerAngles = new Vector3(0, 10, 0);
        Assert.Equal((true, true), Seen());

        door.LocalEulerAngles = Vector3.Zero;
        // The door is shut again, but the camera now stands outside the room, from where nothing
        // may be hidden.
        camera.Transform.Position = new Vector3(0, 0, -3);
        Assert.Equal((true, true), Seen());

        MeshRenderer Cube(float z)
        {
            var cube = world.Make<MeshRenderer>("Cube", new Vector3(0, 0, z));
            cube.Mesh = new Mesh { Bounds = new Bounds(Vector3.Zero, Vector3.One * 0.2f) };
            return cube;
        }

        (bool, bool) Seen()
        {
            // Visibility is settled during a step, so each change is followed by some before it is
            // read.
            world.Step(2);
            return (inside.IsVisible, outside.IsVisible);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ViewportPointsLeadBackToTheWorld(bool isOrthographic)
    {
        using var world = new TestWorld();
        var camera = world.Make<Camera>("Camera", new Vector3(1, 2, 3));
        camera.Transform.LookAt(new Vector3(4, 0, 9));
        (camera.IsOrthographic, camera.Aspect) = (isOrthographic, 2f);
        var point = new Vector3(3, 1, 8);

        var place = camera.WorldToViewport(point);
        Assert.True(Vector3.Distance(point, camera.ViewportToWorld(place)) < 1e-4f);

        // The matrices tell the same.
        var clip = (camera.Projection * camera.WorldToCamera).Point(point) / (isOrthographic ? 1f : place.z);
        Assert.Equal(place.x, (clip.x * 0.5f) + 0.5f, 4);
        Assert.Equal(place.y, (clip.y * 0.5f) + 0.5f, 4);

        var ray = camera.ViewportRay(new Vector2(place.x, place.y));
        // The cross product vanishes exactly when the point lies on the ray's line.
        Assert.True(Vector3.Cross(point - ray.origin, ray.direction).Length < 1e-3f);
    }

    [DrawingFact]
    public void MeshesForOneFrameKeepTheirOwnValues()
    {
        using var picture = new Picture();
        picture.Camera();
        var square = picture.Square(Color.White);
        // The object itself stays out of the picture, so any colour comes from the call below.
        square.Enabled = false;
        var values = new PropertyBlock();
        values.SetVectorArray("_Color", [Picture.Red, Picture.Green]);
        // One value per place: red goes with the mesh at -1, green with the one at 1. The block is
        // emptied before the frame is drawn, so its values must have been copied by then.
        WorldDrawing.DrawMeshes(square.Mesh, [Place(-1), Place(1)], square.SharedMaterial, values: values);
        values.Clear(); // the caller goes on with its block

        Assert.Equal((Picture.Red, Picture.Green), (picture.Draw(-1), picture.Seen(1)));
        Assert.Equal(Color.Black, picture.Draw(-1)); // a frame later

        static Matrix4x4 Place(float x) => Matrix4x4.PositionRotationScale(new Vector3(x, 0, 5), Quaternion.Identity, Vector3.One);
    }

    [DrawingFact]
    public void PhotosBetweenTwoFramesShowMeshesForOneFrame()
    {
        using var picture = new Picture();
        picture.Camera();
        var photo = new RenderTarget(64, 32);
        var camera = picture.Camera(photo);
        var square = picture.Square(Picture.Red);
        // The second camera draws only when Render is called, and the square only through
        // DrawMesh.
        camera.Enabled = square.Enabled = false;
        WorldDrawing.DrawMesh(square.Mesh, square.Transform.ToWorld, square.SharedMaterial);
        foreach (var color in (Color[])[Picture.Red, Color.Black]) // and a frame later
        {
            Assert.Equal(color, picture.Draw());
            // Rendered after the frame's step: the photo must still hold the mesh of that frame,
            // and must lose it once the next step has passed.
            camera.Render();
            Assert.Equal(color, Picture.In(photo));
        }
    }

    [Fact]
    public void CullingSpheresTellWhenTheyComeAndGo()
    {
        using var world = new TestWorld();
        using var drawing = new WorldDrawing(World.Current, null);
        var told = new List<bool>();
        using var sphere = new CullingSphere(world.Make<Camera>(), new Vector3(0, 0, -1), 1.5f);
        sphere.OnChanged += told.Add;

        // The sphere's middle is 1 m behind the camera. A radius of 1.5 reaches 0.5 m ahead of it
        // and counts as seen; 0.5 ends half a metre behind.
        world.Step(2); // behind the camera, but large enough to reach before it
        sphere.Radius = 0.5f;
        world.Step(2);
        Assert.Equal([true, false], told);
    }

    [DrawingFact]
    public void SteadyFramesMakeNoGarbage()
    {
        using var picture = new Picture();
        picture.Camera();
        picture.Camera(new RenderTarget(64, 32));
        for (int i = 0; i < 50; i++) picture.Square(Picture.Red, i * 0.1f).SharedMaterial = i % 2 == 0 ? Material.Plain : new Material(Shader.Sprite);
        // Lets caches and buffers grow to their size first; only the 60 steps after it have to do
        // without any allocation on this thread.
        picture.World.Step(120);

        long before = GC.GetAllocatedBytesForCurrentThread();
        picture.World.Step(60);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    private sealed class HiddenFrom : Component
    {
        public Camera Camera;

        protected internal override void OnBeforeCull(Camera camera) => Show(camera != Camera);
        /// <summary>
        /// Puts the renderer back after each camera, so that it is off only during the one picture.
        /// </summary>
        protected internal override void OnAfterDraw(Camera camera) => Show(true);
        private void Show(bool isShown) => Get<MeshRenderer>().Enabled = isShown;
    }

    private sealed class Switch : Component
    {
        public Camera Camera;

        protected internal override void OnFrame() => Camera.Enabled = true;
    }

    /// <summary>
    /// Counts the calls, so that a repeated or missing one shows as a wrong number.
    /// </summary>
    private sealed class Watcher : Component
    {
        public int Seen, Unseen;

        protected internal override void OnSeen() => Seen++;
        protected internal override void OnUnseen() => Unseen++;
    }
}
