/*
 * Checks the sea's height, patches and visible grid, the boat that rides on it, and the fog above
 * it. Oceans and fogs are built from short templates, and their results are read from transforms,
 * from samples or from the global shader values. Markers hand their settings to a manager, which
 * passes them on to its ocean and fog. Fog values outlive the component that set them, so those
 * tests depend on the order in which fogs leave, time passes and places change.
 */
using QuillfenVR;
using QuillfenVR.Environment;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Environment;

public sealed class SeaAndSkyTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The material has to be written as well before the ocean that names it is loaded. The object
    /// lies at y = -2, which is the level of the calm sea in world space.
    /// </summary>
    private PatchOcean Ocean(string settings)
    {
        world.WriteContent("Ocean.template", $"at: [0 -2 0] scale: [10 1 10] PatchOcean: {{ material: Water {settings} }}");
        world.WriteContent("Water.asset", "Material: { shader: Height }");
        return Assets.Load<PatchOcean>("Ocean").Copy();
    }

    [Fact]
    public void WavesStayBetweenTheSeaAndHalfTheirHeight()
    {
        var ocean = Ocean("displacementMaxHeight: 2");
        float least = float.MaxValue, most = float.MinValue;
        // The samples are spread over place and time alike, so that they come close to both a
        // trough and a crest. With a maximum of 2, the heights run from -2 to -1.
        for (int i = 0; i < 500; i++)
        {
            float height = ocean.SampleWorldspaceOceanHeight(new(i * 0.37f, 5f, i * 0.11f));
            (least, most) = (MathF.Min(least, height), MathF.Max(most, height));
        }
        Assert.Equal(-2f, least, 0.05f);
        Assert.Equal(-1f, most, 0.05f);

        // Without waves the sea is flat: -2 in the world, 0 in its own space.
        ocean.DisplacementMaxHeight = 0f;
        Assert.Equal((-2f, 0f), (ocean.SampleWorldspaceOceanHeight(Vector3.One), ocean.SampleLocalspaceOceanHeight(Vector3.One)));
    }

    [Fact]
    public void ABoatTiltsWithTheWavesAndKeepsItsHeading()
    {
        world.WriteContent("Boat.template", "at: [3 0 5] turn: 30 MatchOceanOrientation: { patchOcean: ./Sea } inside: { Sea: Ocean }");
        // Called for the files that it writes: the boat's template names this ocean, so they must
        // exist before the boat is loaded.
        Ocean("displacementMaxHeight: 2 displacementUVScale: 60");
        var boat = Assets.Load<MatchOceanOrientation>("Boat").Copy().Transform;
        var ocean = boat.Find("Sea").Get<PatchOcean>();
        // As a child the sea would tilt along with the boat; on its own it keeps its level.
        ocean.Transform.SetParent(null);
        for (int i = 0; i < 10; i++)
        {
            world.Run(0.3f);
            var (bow, stern) = (boat.Position + boat.Forward, boat.Position - boat.Forward);
            // Bow and stern are taken one metre ahead and behind. Their difference in height must
            // match that of the water below them, while the heading stays within 5 degrees of the
            // initial 30.
            Assert.Equal(ocean.SampleWorldspaceOceanHeight(bow) - ocean.SampleWorldspaceOceanHeight(stern), bow.y - stern.y, 0.1f);
            Assert.InRange(boat.Rotation.EulerAngles.y, 25f, 35f);
        }
    }

    [Fact]
    public void PatchesAreNumberedByQuadrantRowAndColumn()
    {
        var ocean = Ocean("gridQuadrantSize: 3");
        var seen = new HashSet<Vector3>();
        // Four quadrants of 3 by 3 patches make 36. Their corners lie on whole numbers from -3 to
        // 2 both ways, so 6 by 6 different ones must turn up.
        for (int patch = 0; patch < 36; patch++)
        {
            var (quadrant, x, z) = ocean.DecomposePatchIdentifier(patch);
            Assert.Equal(patch, ocean.CalculatePatchIdentifier(quadrant, x, z));
            var corner = ocean.CalculatePatchLocalPosition(patch);
            Assert.InRange(corner.x, -3f, 2f);
            Assert.InRange(corner.z, -3f, 2f);
            seen.Add(corner);
        }
        Assert.Equal(36, seen.Count);
        // The greatest power of two that isn't above the number, and 1 for anything lower: 5 gives
        // 4, and 15 gives 8.
        Assert.Equal((1, 1, 4, 4, 8), (PatchOcean.GetBy2(-3), PatchOcean.GetBy2(1), PatchOcean.GetBy2(5), PatchOcean.GetBy2(4), PatchOcean.GetBy2(15)));
    }

    [Fact]
    public void TheNearestMarkerCounts()
    {
        LayerSettings.Apply(Physics.Layers);
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        world.Make<TemperatureSceneArea>();
        world.WriteContent("Water.asset", "Material: { shader: Height }");
        world.WriteContent("Manager.asset", "UniqueObjectData: {}");
        world.WriteContent("Here.asset", "TeleportZoneData: {}");
        world.WriteContent("Bay.template", """
            EnvironmentSettingsManager: { ocean: ./Ocean fog: ./Fog } UniqueObject: Manager
            inside: {
              Ocean: { PatchOcean: { material: Water } }
              Fog: { EnvironmentFog: { patchOcean: ../Ocean } }
              Near: { at: [3 0 0] EnvironmentSettingsMarker: { uniqueObjectDataOfManager: Manager surfaceY: -1 displacementMaxHeight: .4 fogEnd: 80 } }
              Far: { at: [-9 0 0] EnvironmentSettingsMarker: { uniqueObjectDataOfManager: Manager surfaceY: -7 fogEnd: 30 } }
              Zone: { TeleportZone: Here }
            }
            """);
        var bay = Assets.Load<SceneObject>("Bay").Copy().Transform;
        var (manager, ocean, fog) = (bay.Get<EnvironmentSettingsManager>(), bay.Find("Ocean").Get<PatchOcean>(), bay.Find("Fog").Get<EnvironmentFog>());
        // The zone lies at the origin, so the marker 3 m away wins over the one at 9 m. The ocean
        // takes over its x as well as its surface height.
        manager.UpdateOceanWithMarkerNearestTo(bay.Find("Zone"));
        Assert.Equal((new Vector3(3f, -1f, 0f), 0.4f, 80f), (ocean.Transform.Position, ocean.DisplacementMaxHeight, fog.FogEnd));

        // Changes show when the marker says so.
        var near = bay.Find("Near").Get<EnvironmentSettingsMarker>();
        near.FogTint = Color.Black;
        Assert.Equal(Color.White, fog.FogTint);
        near.InformManagerOfChanges();
        Assert.Equal(Color.Black, fog.FogTint);

        // The weakest devices get no waves.
        FenPlatformManager.SetOverridePerformanceLevel(true, PerformanceLevel.VeryLowMobile);
        // The override has no effect on the ocean by itself; the manager has to apply its current
        // marker again.
        manager.UpdateFromCurrentMarker();
        Assert.Equal((true, 0f), (manager.IsUsingOptimizedFlatOcean(), ocean.DisplacementMaxHeight));

        // A disabled marker is passed over, which leaves the far one.
        near.Enabled = false;
        manager.UpdateOceanWithMarkerNearestTo(bay.Find("Zone"));
        Assert.Equal((-7f, 30f), (ocean.Transform.Position.y, fog.FogEnd));
    }

    [Fact]
    public void FogLeavesWithItsPlace()
    {
        world.WriteContent("Fog.template", "EnvironmentFog: { fogStart: 2 fogEnd: 15 maskFade: .5 tintGradient: { 0: #FFFFFF 1: #22A7A6 } }");
        var fog = Assets.Load<EnvironmentFog>("Fog").Copy();
        world.Step(2);
        Assert.Equal(new Vector4(2f, 15f, 0.5f, 1000000f), Shader.Globals.GetVector("_EnvironmentFogParams"));
        fog.FogEnd = 40f;
        world.Step();
        Assert.Equal(40f, Shader.Globals.GetVector("_EnvironmentFogParams").y);

        // Another one takes over, without a clear moment in between.
        var next = Assets.Load<EnvironmentFog>("Fog").Copy();
        fog.SceneObject.SetActive(false);
        // The successor writes its values before any time passes, so the old fog's departure must
        // not clear them: the end is back at 15, neither 40 nor 0.
        next.UpdateMaterialProperties(disabled: false);
        PassTime();
        Assert.Equal(15f, Shader.Globals.GetVector("_EnvironmentFogParams").y);
        next.SceneObject.SetActive(false);
        PassTime();
        Assert.Equal(Vector4.Zero, Shader.Globals.GetVector("_EnvironmentFogParams"));

        // Steps the world and then runs TimeManager by hand, so that work waiting on either gets
        // its turn.
        void PassTime()
        {
            world.Step();
            TimeManager.ManualUpdate();
        }
    }

    [Fact]
    public void WhoStaysKeepsTheAirThatTheFogLeft()
    {
        Resort.Open("Resort");
        var fog = World.Current.Scenes.FindAll<EnvironmentFog>().Single(static f => f.IsActive);
        fog.FogEnd = 40f;
        world.Run(0.5f);
        // Here the component goes while the guest stays, so its values remain after a second. They
        // are cleared once the guest has gone elsewhere.
        fog.Enabled = false;
        world.Run(1f);
        Assert.Equal(40f, Shader.Globals.GetVector("_EnvironmentFogParams").y);
        world.GoTo("Square/AtTheFountain");
        Assert.Equal(0f, Shader.Globals.GetVector("_EnvironmentFogParams").y);
    }

    [Fact]
    public void SpritesBecomeOneMesh()
    {
        var baker = new CombinedSpriteMeshBaker { Sprites = [new Sprite(new Texture(100, 50))] };
        baker.AddSpriteInstance(0, Matrix4x4.PositionRotationScale(Vector3.Forward, Quaternion.Identity, Vector3.One));
        baker.AddSpriteInstance(0, Matrix4x4.PositionRotationScale(Vector3.Forward * 3f, Quaternion.Identity, Vector3.One));
        var mesh = baker.Bake();
        // Each sprite has four corners. The one added last, at z = 3, comes first in the mesh: the
        // farther one is drawn before the nearer.
        Assert.Equal((8, 3f, 1f), (mesh.VertexCount, mesh.Positions[0].z, mesh.Positions[4].z));
        // The exception adds the parameter's name to its message, so that is cut off before
        // comparing.
        Assert.Equal(
            "SpriteIndex=1 out of range (total sprites 1)",
            Assert.Throws<ArgumentOutOfRangeException>(() => baker.AddSpriteInstance(1, Matrix4x4.Identity)).Message.Split(" (Parameter")[0]);
    }

    [Theory]
    [InlineData(12f, 0f, 10f)]
    [InlineData(12f, 130f, 80f)]
    [InlineData(76f, 250f, -10f)]
    [InlineData(-3f, 10f, -20f)]
    public void TheGridCoversTheWaterThatACameraSees(float height, float turn, float pitch)
    {
        // The sea lies at -2 and the camera at height - 2, so the first number is the height above
        // the water; -3 is below it.
        var ocean = world.Make<ProjectedOcean>();
        ocean.Transform.Position = new(0f, -2f, 0f);
        var camera = world.Make<Camera>();
        (camera.Far, camera.Transform.Position, camera.Transform.Rotation) = (2000f, new(40f, height - 2f, -7f), Quaternion.Euler(pitch, turn, 0f));
        var found = new Vector4[4];
        Assert.True(ocean.FindCorners(camera, found));
        int seen = 0;
        for (int i = 0; i < 100; i++)
        {
            // A raster of 10 by 10 points across the view, from 0.05 to 0.95 each way: the
            // remainder gives the column, the whole division the row.
            var ray = camera.ViewportRay(new(0.05f + (i % 10 * 0.1f), 0.05f + (i / 10 * 0.1f)));
            // Rays that miss the water, or meet it more than 1000 m away, say nothing about the
            // grid.
            if (!new Plane(Vector3.Up, new Vector3(0f, -2f, 0f)).Intersects(ray, out float along) || along > 1000f) continue;

            // Each edge of the grid has the place on its inner side.
            var place = ray.origin + (ray.direction * along);
            seen++;
            // The corners are stored in rows, so 0, 1, 3, 2 is the way around. A place is inside
            // if it lies on the same side of all four edges, whichever way round they run.
            Assert.Single(new[] { (0, 1), (1, 3), (3, 2), (2, 0) }.Select(edge => IsRight(found[edge.Item1], found[edge.Item2], place)).Distinct());
        }
        // At least 20 places must have been tested, or the loop would have proved little.
        Assert.InRange(seen, 20, 100);

        // Whoever looks up sees none of it.
        camera.Transform.Rotation = Quaternion.Euler(height > 0f ? -85f : 85f, 0f, 0f);
        Assert.False(ocean.FindCorners(camera, found));

        // The corners are homogeneous, so x and z are divided by w first. The sign of the cross
        // product then tells the side of the edge, seen from above.
        static bool IsRight(Vector4 from, Vector4 to, Vector3 place)
        {
            Vector2 start = new(from.x / from.w, from.z / from.w), way = new Vector2(to.x / to.w, to.z / to.w) - start;
            return (way.x * (place.z - start.y)) - (way.y * (place.x - start.x)) < 0f;
        }
    }
}
