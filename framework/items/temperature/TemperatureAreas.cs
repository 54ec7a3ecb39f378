namespace QuillfenVR;

/// <summary>How warm a kind of place is.</summary>
public class TemperaturePresetData : Asset
{
    [Authored] private float temperatureCelsius = TemperatureManager.ROOM_TEMPERATURE_CELSIUS;
    [Authored] private float transferSpeedMultiplier = 1f;

    public float TemperatureCelsius => temperatureCelsius;
    public float TransferSpeedMultiplier => transferSpeedMultiplier;
}

/// <summary>Gives a part of a scene its own temperature. Each item belongs to one such area at a time.</summary>
public class TemperatureGeneralArea : Component, ITemperature
{
    // Set in the scene. The preset, if there is one, outdoes the other two.
    [Authored] private float temperatureCelsius = TemperatureManager.ROOM_TEMPERATURE_CELSIUS;
    [Authored] private float transferSpeedMultiplier = 1f;
    [Authored] private TemperaturePresetData temperaturePreset;

    /// <summary>Where the area is, in the world.</summary>
    [Authored] private Bounds areaBounds;

    private readonly HashSet<TemperatureItem> containsTemperatureItems = [];
    private bool isRegistered;

    public float TemperatureCelsius => temperatureCelsius;
    public float TransferSpeedMultiplier => transferSpeedMultiplier;
    public Bounds AreaBounds => areaBounds;

    protected override void OnCreated()
    {
        if (temperaturePreset != null)
        {
            SetTemperatureCelsius(temperaturePreset.TemperatureCelsius);
            transferSpeedMultiplier = temperaturePreset.TransferSpeedMultiplier;
        }
        if (isRegistered) return;

        TemperatureManager.Instance.RegisterTemperatureArea(this);
        isRegistered = true;
    }

    protected override void OnDestroyed()
    {
        if (!isRegistered) return;

        TemperatureManager.Instance?.UnregisterTemperatureArea(this);
        RemoveAllItems(findReplacement: true);
        isRegistered = false;
    }

    public void SetTemperatureCelsius(float celsius)
    {
        if (temperatureCelsius == celsius) return;

        temperatureCelsius = celsius;
        if (Enabled) WakeUpSetAllToNonEquilibrium();
    }

    public TemperatureItem[] GetContainedTemperatureItems() => [.. containsTemperatureItems];

    public void WakeUpSetAllToNonEquilibrium()
    {
        foreach (var item in containsTemperatureItems) item.WakeUpSetToNonEquilibrium();
    }

    /// <summary>Doesn't wake the item.</summary>
    public bool AddTemperatureItem(TemperatureItem item)
    {
        if (!containsTemperatureItems.Add(item))
        {
            Log.Error($"Tried to add {item.Name} TemperatureItem to {Name} ({SceneObject.Scene}) but it was already in the list", SceneObject);
            return false;
        }
        item.SetCurrentTemperatureArea(this);
        return true;
    }

    public bool RemoveTemperatureItem(TemperatureItem item, bool findReplacement)
    {
        if (!containsTemperatureItems.Remove(item)) return false;

        item.UnSetCurrentTemperatureArea(this, findReplacement);
        return true;
    }

    public void RemoveAllItems(bool findReplacement)
    {
        foreach (var item in GetContainedTemperatureItems())
            if (item != null) item.UnSetCurrentTemperatureArea(this, findReplacement);
        containsTemperatureItems.Clear();
    }
}

/// <summary>The temperature of a whole scene, wherever no other area says something else.</summary>
public class TemperatureSceneArea : TemperatureGeneralArea;

/// <summary>Heats or cools what is inside a zone, whatever the temperature around it: a fire, a tub, a bucket of ice.</summary>
public class TemperatureModifierArea : Component, ITemperature
{
    // Set in the scene. The preset, if there is one, outdoes the other two.
    [Authored] private float temperatureCelsius = TemperatureManager.ROOM_TEMPERATURE_CELSIUS;
    [Authored] private float transferSpeedMultiplier = 1f;
    [Authored] private TemperaturePresetData temperaturePreset;
    [Authored] private TemperatureItemCollectionZone temperatureItemCollectionZone;

    public float TemperatureCelsius => temperatureCelsius;
    public float TransferSpeedMultiplier => transferSpeedMultiplier;
    public TemperatureItemCollectionZone TemperatureItemCollectionZone => temperatureItemCollectionZone;

    /// <summary>The manager knows those that have something to heat or cool.</summary>
    public bool IsThisModifierRegisteredWithManager { get; private set; }

    protected override void OnCreated()
    {
        if (temperaturePreset != null)
            (temperatureCelsius, transferSpeedMultiplier) = (temperaturePreset.TemperatureCelsius, temperaturePreset.TransferSpeedMultiplier);
    }

    protected override void OnEnabled()
    {
        temperatureItemCollectionZone.OnPropertyItemEntered += TemperatureItemEntered;
        temperatureItemCollectionZone.OnPropertyItemExited += TemperatureItemExited;
        foreach (var item in temperatureItemCollectionZone.CollectionList) TemperatureItemEntered(item);
    }

    protected override void OnDisabled()
    {
        UnregisterWithTemperatureManagerIfRequired();
        if (temperatureItemCollectionZone == null) return;

        temperatureItemCollectionZone.OnPropertyItemEntered -= TemperatureItemEntered;
        temperatureItemCollectionZone.OnPropertyItemExited -= TemperatureItemExited;
        foreach (var item in temperatureItemCollectionZone.CollectionList) item.UnregisterTemperatureModifierArea(this);
    }

    public void SetTemperatureCelsius(float celsius)
    {
        if (temperatureCelsius == celsius) return;

        temperatureCelsius = celsius;
        WakeUpSetAllToNonEqualibrium();
    }

    /// <summary>Food takes what heat it gets at any temperature: on a low flame it cooks slowly only if this is low too.</summary>
    public void SetTransferSpeedMultiplier(float factor) => transferSpeedMultiplier = factor;

    public void WakeUpSetAllToNonEqualibrium()
    {
        foreach (var item in temperatureItemCollectionZone.CollectionList) item.WakeUpSetToNonEquilibrium();
    }

    public void TemperatureItemEntered(TemperatureItem item)
    {
        item.RegisterTemperatureModifierArea(this);
        RegisterWithTemperatureManagerIfRequired();
    }

    public void TemperatureItemExited(TemperatureItem item)
    {
        item.UnregisterTemperatureModifierArea(this);
        if (temperatureItemCollectionZone.Count == 0) UnregisterWithTemperatureManagerIfRequired();
    }

    public void RegisterWithTemperatureManagerIfRequired()
    {
        if (IsThisModifierRegisteredWithManager || !TemperatureManager.Instance) return;

        IsThisModifierRegisteredWithManager = true;
        TemperatureManager.Instance.RegisterTemperatureModifierArea(this);
    }

    public void UnregisterWithTemperatureManagerIfRequired()
    {
        if (!IsThisModifierRegisteredWithManager) return;

        IsThisModifierRegisteredWithManager = false;
        TemperatureManager.Instance?.UnregisterTemperatureModifierArea(this);
    }
}
