/// <summary>Who brought all this about, card by card.</summary>
public class CreditsData : Asset
{
    public class BusinessCreditCardletInfo
    {
        /// <summary>Left out, the body has the whole panel.</summary>
        public string Heading = "";
        public string Body = "";
    }

    public class BusinessCreditCardInfo
    {
        public BusinessCreditCardletInfo[] CardletInfos = [];
    }

    [Authored] private BusinessCreditCardInfo[] businessCardInfos = [];

    /// <summary>The credits as one text, for a screen or the sky.</summary>
    [Authored] private string endGameCreditsText = "";

    public BusinessCreditCardInfo[] BusinessCardInfos => businessCardInfos;
    public string EndGameCreditsText => endGameCreditsText;
}
