/// <summary>The player's piece on a <see cref="GetToTheEnd"/> board.</summary>
public class PlayerPiece : Component
{
    private ClipPlayer pieceAnimation;

    protected override void OnCreated() => pieceAnimation = Get<ClipPlayer>();

    /// <summary>Stands on a cell, and looks at the next one.</summary>
    public void MoveTo(Vector3 cell, Vector3 next)
    {
        Transform.Position = cell;
        if (Vector3.Distance(cell, next) > 0.001f) Transform.LookAt(next);
    }

    public void ShowAtStart(Vector3 cell, Vector3 next)
    {
        SceneObject.SetActive(true);
        MoveTo(cell, next);
        pieceAnimation.Play();
    }

    public void Hide() => SceneObject.SetActive(false);
}
