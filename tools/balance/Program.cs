// Updates docs/balance.md. Run it in the root folder:  dotnet run --project tools/balance
using System.Globalization;
using Balance;
using Content;
using Game.Core.Tables;

CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
GameContent.Register();
var weapons = WeaponTable.Instance.All;
File.WriteAllText("docs/balance.md", BalancePage.Of(weapons));
return WeaponRating.FindUnbalanced(weapons).Count();
