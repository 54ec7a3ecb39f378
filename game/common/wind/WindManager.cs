using System.Collections;
using QuillfenVR.Saving;

namespace QuillfenVR.Environment;

/// <summary>Knows the wind outdoors, and which <see cref="WindArea"/> each <see cref="WindSampler"/> stands in.</summary>
/// <remarks>Metres a second, in the world. Nobody asks for the wind each frame: who feels it hears of its changes.</remarks>
[PropertyItemSettings(SaveAndLoad = false)]
public class WindManager : SingletonPropertyItem<WindManager>
{
    public const float MAX_WIND_SPEED_KMPH = 120f;

    /// <summary>What listeners take for full wind.</summary>
    public const float MAX_WIND_SPEED = MAX_WIND_SPEED_KMPH / 3.6f;

    /// <summary>Metres a second, each second, while the wind changes by and by.</summary>
    public const float WIND_ACCELERATION = 10f;
    public const float WIND_FORCE_MULTIPLIER = 0.4f;

    private readonly List<WindArea> areas = [];
    private readonly List<WindSampler> samplers = [];
    private readonly List<MovingSamplerTracker> movingSamplerTrackers = [];
    private Routine changeAmbientWindCoroutine, updateMovingSamplersCoroutine;

    public Vector3 AmbientWind { get; private set; }

    public void SetAmbientWind(Vector3 ambientWind)
    {
        if (ambientWind == AmbientWind) return;

        Stop(changeAmbientWindCoroutine);
        Blow(ambientWind);
    }

    /// <summary>Changes the wind of the whole place by and by.</summary>
    public void SetTargetAmbientWind(Vector3 targetAmbientWind)
    {
        if (targetAmbientWind == AmbientWind) return;

        Stop(changeAmbientWindCoroutine);
        changeAmbientWindCoroutine = Start(Change(() => AmbientWind, Blow, targetAmbientWind));
    }

    /// <summary>Moves a wind towards another, frame by frame, and lands on it exactly.</summary>
    internal static IEnumerator Change(Func<Vector3> now, Action<Vector3> set, Vector3 target)
    {
        yield return null;
        while ((target - now()).Length > 0f)
        {
            set(Vector3.MoveTowards(now(), target, Time.Delta * WIND_ACCELERATION));
            yield return null;
        }
    }

    // ---- who takes part ----

    public void _RegisterArea(WindArea area)
    {
        if (areas.Contains(area)) return;

        areas.Add(area);
        foreach (var sampler in samplers) AssignSampler(sampler, sampler.Transform.Position); // some have woken before it
    }

    public void _UnregisterArea(WindArea area) => areas.Remove(area);

    public void _RegisterSampler(WindSampler sampler)
    {
        if (samplers.Contains(sampler)) return;

        samplers.Add(sampler);
        if (sampler.CanMove)
        {
            movingSamplerTrackers.Add(new MovingSamplerTracker { Sampler = sampler, PrevPosition = sampler.Transform.Position });
            updateMovingSamplersCoroutine ??= Start(UpdateMovingSamplersAsync());
        }
        AssignSampler(sampler, sampler.Transform.Position);
    }

    public void _UnregisterSampler(WindSampler sampler)
    {
        samplers.Remove(sampler);
        if (sampler.Area is not null) sampler.Area._UnregisterSampler(sampler);
        int tracker = movingSamplerTrackers.FindIndex(t => ReferenceEquals(t.Sampler, sampler));
        if (tracker >= 0) movingSamplerTrackers.RemoveAt(tracker);
    }

    private void Blow(Vector3 wind)
    {
        AmbientWind = wind;
        for (int i = 0; i < areas.Count; i++) areas[i]._UpdateWind();
    }

    private IEnumerator UpdateMovingSamplersAsync()
    {
        while (true)
        {
            yield return null;
            for (int i = 0; i < movingSamplerTrackers.Count; i++)
            {
                var tracker = movingSamplerTrackers[i];
                var position = tracker.Sampler.Transform.Position;
                if (position == tracker.PrevPosition) continue;

                tracker.PrevPosition = position;
                AssignSampler(tracker.Sampler, position);
            }
        }
    }

    /// <summary>Where areas overlap, the one that came first counts.</summary>
    private void AssignSampler(WindSampler sampler, Vector3 samplerPos)
    {
        WindArea found = null;
        for (int i = 0; i < areas.Count && found is null; i++)
            if (areas[i].ContainsPoint(samplerPos)) found = areas[i];
        if (found is not null && ReferenceEquals(found, sampler.Area)) return;

        if (sampler.Area is not null) sampler.Area._UnregisterSampler(sampler);
        if (found is null) sampler._TakeWindSample(Vector3.Zero);
        else found._RegisterSampler(sampler);
    }

    private sealed class MovingSamplerTracker
    {
        public WindSampler Sampler;
        public Vector3 PrevPosition;
    }
}
