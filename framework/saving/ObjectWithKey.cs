namespace QuillfenVR.Saving;

/// <summary>One saved member: its key and its value.</summary>
[SaveAndLoadSupportedClass]
public class ObjectWithKey
{
    [SaveAndLoad] public string Key;
    [SaveAndLoad] public object Object;

    public void SetValue(object value) => Object = value;
    public object GetValue(Type type) => Object;
    public override string ToString() => $"{{{Key}:{Object ?? "NULL"}}}";
}
