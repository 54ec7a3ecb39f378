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

    public BusinessCreditCardInfo[] BusinessCardInfos => businessCardInfos;
}
