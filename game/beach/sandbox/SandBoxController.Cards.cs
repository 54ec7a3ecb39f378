// Cards take the castle along, and bring another.
public partial class SandBoxController
{
    private const int PictureWidth = 450, PictureHeight = 300;

    [Authored] private SandBoxStoreCardPrinterController cardPrinter;

    /// <summary>Looks at the castle for the picture on the card.</summary>
    [Authored] private Camera cardCamera;

    /// <summary>Writes the castle onto a card.</summary>
    public void CardDetached(SandCastleStoreCard card)
    {
        if (card == null) return;

        card.SaveCastle(GetSerializedSandcastle());
        if (cardCamera == null) return;

        var picture = new RenderTarget(PictureWidth, PictureHeight) { Name = "Castle" };
        cardCamera.Target = picture;
        cardCamera.Render();
        cardCamera.Target = null;
        picture.Read();
        card.SaveCastleImage(picture);
    }

    /// <summary>Builds the card's castle in place of this one.</summary>
    private void CardAttached(SandCastleStoreCard card)
    {
        if (card == null || !card.HasCastleData) return;

        ClearGrid();
        LoadCastleFromSerializable(card.GetCastle());
    }
}
