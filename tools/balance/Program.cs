// Prints the weapon comparison of docs/balance.md:  dotnet run --project tools/balance > docs/balance.md
using System.Globalization;
using Balance;
using Content;
using Game.Core.Tables;

CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
GameContent.Register();
var weapons = WeaponTable.Instance.All;
Console.Write(BalancePage.Of(weapons));
return WeaponRating.FindUnbalanced(weapons).Count();
