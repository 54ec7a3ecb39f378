/*
 * Hangs a copy of a label template on the pin and saves just the template's name, from which
 * DeserializationCompleted loads the template and makes the copy again.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Has something written on it, in the next game too.</summary>
public class LabelledPin : PropertyItem
{
    [SaveAndLoad] private string label = "";

    public void PutOn(SceneObject template)
    {
        // The key for loading, so it must be the name of the template, not of the copy.
        label = template.Name;
        var made = SpawnUtils.SpawnFromTemplate(template, parent: Transform).Transform;
        (made.LocalPosition, made.LocalRotation, made.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        PutOn(Assets.Load<SceneObject>(SerializationHelper.GetResourcesPathOfAssetFromName<WorldItem>(label)));
    }
}
