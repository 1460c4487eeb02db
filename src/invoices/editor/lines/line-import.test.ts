/*
 * Gives sheets as plain text to `parseLineItems` and checks which rows it bills, at what price,
 * and what it says about the others. The first table looks at billed amounts and the number of
 * messages; the later ones fix the wording of messages, the tax rates, the currency and the single
 * fields of a line. Amounts go through `invoiceLinesToApi`, so that they are compared as an
 * invoice would send them. The cases depend on each other in meaning: many come in pairs that
 * differ by a word or a number and expect opposite results, so a change made for one has to be
 * tried against the whole set.
 */
import { expect, it } from 'vitest';
import { invoiceLinesToApi } from '../../invoice-payload';
import { parseLineItems } from './line-import';

/** Ordinary sheets, each with what it bills and how many rows it says that it has left out. */
const SHEETS: [string, string, number[], number?][] = [
  ['a sum row', 'Item,Qty,Price,Amount\nLogo,1,500,500\nMap,1,500,500\n,,Total,"1,000"', [500, 500], 1],
  ['subtotal, tax and total', 'Item,Amount\nLogo,400\nSubtotal,400\nTax (8%),32\nTotal due,432', [400], 3],
  ['an item called total', 'Item,Price\nTotal rebrand,900\nTotal station rental,50', [900, 50]],
  ['hours and a rate', 'Task\tHours\tRate\tTotal\nDesign\t4.5\t80\t360\nSupport\t2\t80\t160', [360, 160]],
  ['a timesheet with rounded hours', 'Date,Task,Hrs,Hourly rate,Amount\n12/01,Design,1.33,75,100', [100]],
  ['days and a fee', 'Service,Days,Fee\nWorkshop,2,750', [1500], 1],
  ['units and a cost', 'SKU,Description,Units,Cost\nA1,Poster,10,4.5', [45], 1],
  ['units and the cost of one', 'SKU,Description,Units,Cost ea.\nA1,Poster,10,4.5', [45]],
  ['pieces at a unit price', 'Product;Pieces;Unit price\nCup;12;3,50', [42]],
  ['a cost beside the price', 'Item,Qty,Cost,Price\nLamp,2,30,50', [100], 1],
  ['a tax rate beside the price', 'Item,Qty,Tax rate,Price,Total\nLamp,2,10%,50,110', [100]],
  ['amounts of tax', 'Item,Qty,Price,VAT,Total\nLamp,2,50,20,120', [100]],
  ['discounts', 'Item,Qty,Price,Discount,Amount\nLamp,2,50,10%,90', [90]],
  ['amounts after a discount', 'Item,Qty,Discount,Amount\nLamp,2,10%,90', [90]],
  ['a fixed fee among prices', 'Item,Qty,Price,Amount\nLogo,,,400\nCards,4,12.5,50', [400, 50]],
  ['items with numbers of their own', 'Item,Description,Qty,Unit Price\n1,Logo,1,1200\n2,Cards,2,10', [1200, 20]],
  ['a total for each row alone', 'Description,Total\nLogo,"$1,200"', [1200]],
  ['no header, with amounts', 'Logo\t1\t$1,200\t$1,200\nCards\t4\t$10\t$40', [1200, 40]],
  ['no header, codes and amounts', 'LAMP, Desk lamp, 4, 10, 40\nCUP, Cup, 2, 5, 10', [40, 10]],
  ['no header, no quantities', 'Logo\t$1,200\t$1,200', [1200]],
  ['an amount that does not fit', 'Item,Qty,Price,Amount\nLamp,2,50,150\nCup,2,5,10', [10], 1],
  ['no price', 'Task,Hours\nDesign,5', [0], 1],
  ['prices that may be thousands', 'Item,Qty,Price\nLogo,1,1.200\nSign,2.500,0.680\nFlag,8,1.125', [1.7, 9], 1],
  ['amounts that may be thousands', 'Item,Qty,Price,Amount\nLogo,,,1.200\nMap,10,150,1.200\nPen,1,2,2', [2], 2],
  ['no header, and amounts that may be thousands', 'Logo;10;120;1.200\nWeb site;1.200', [], 2],
  ['a quantity, a price and an amount alone', '1\t$1,200\t$1,200', [], 1],
  ['an amount for each unit', 'Description,Quantity,UnitAmount\nLogo,2,200', [400]],
  [
    'sums of groups',
    'Task,Hours,Amount\nDesign,5,400\nMap,2,160\nTotal design,7,560\nCode,9,720\nTotal code,9,720\nProject total,16,"1,280"',
    [400, 160, 720],
    3,
  ],
  [
    'German sums and tax',
    'Text;Menge;Preis;Betrag\nLogo;1;500,00;500,00\nKarten;4;12,50;50,00\nZwischensumme;;;550,00\n19 % USt;;;104,50\nGesamt;;;654,50',
    [500, 50],
    3,
  ],
  ['a sum among the prices', 'Item,Price\nLogo,500\nMap,850\nEstimated total,1350', [500, 850], 1],
  [
    'a sum with the tax of each row',
    'Item,Qty,Price,VAT,Total\nLamp,2,50,20,120\nCup,1,10,2,12\nAll totals,,,,132',
    [100, 10],
    1,
  ],
  ['a sum of rounded amounts', 'Item,Amount\nMay,333\nJune,333\nJuly,333\nTotal labor,"1,000"', [333, 333, 333], 1],
  ['a sum of hours', 'Task,Hours\nDesign,5\nMap,7\nTotal labor,12', [0, 0], 2],
  ['a project called total', 'Project,Hours,Amount\nTotal rebrand,5,400\nTotal rebrand,5,400', [400, 400]],
  [
    'items called total and summer',
    'Item,Amount\nLogo,400\nTotal rebrand,900\nSummer campaign,1300',
    [400, 900, 1300],
    1,
  ],
  ['tax services below a sum', 'Item,Amount\nBooks,500\nTotal books,500\nTax return,90', [500, 90], 1],
  ['a tax above the total', 'Item,Amount\nLogo,500\nSupport,on request\nVAT 20%,100\nSum,600', [500], 3],
  [
    'a unit called sum, and taxes of items below a sum',
    'Item,Qty,Unit,Price,Tax type,Amount\nSetup,1,sum,500,20% VAT,500\nSubtotal,,,,,500\nMap,2,pc,50,20% VAT,100',
    [500, 100],
    1,
  ],
  ['French sums', 'Item,Amount\nLogo,500\nMontant HT,500\nMontant TVA,100\nMontant TTC,600', [500], 3],
  ['shares of the whole', 'Milestone,%,Amount\nStart,30%,3000\nLaunch,70%,7000', [3000, 7000]],
  [
    'a discount, a tax and a tax on top under "%"',
    'Item,Qty,Price,%,Total\nLogo,1,500,10,450\nMap,1,500,8,540\nPen,1,5,8,5',
    [450, 500, 5],
  ],
  ['a discount under "%", without amounts', 'Item,Qty,Price,%\nLamp,2,50,10%\nCup,1,5,', [90, 5]],
  ['shares of the whole before a price', 'Milestone,%,Price\nStart,30%,3000', [3000]],
  ['shares of the whole behind a price', 'Milestone,Price,%\nStart,3000,30%\nLaunch,7000,70%', [3000, 7000]],
  ['no header, and sums without a name', 'Design\t5\t80\t400\nMap\t2\t80\t160\n\t7\t\t560', [400, 160], 1],
  ['no header, and a sum alone', 'Logo\t1\t500\t500\nMap\t1\t300\t300\n\t\t\t800', [500, 300], 1],
  ['no header, and numbers as names', '1001\t12.5\n1002\t12.5\n1003\t4\t12.5\t50', [12.5, 12.5, 50]],
  ['no header, and shares of the whole', 'Start,30%,3000\nLaunch,70%,7000', [], 2],
  ['no header, and hours with their unit', 'Design\t3 h\t100\t300\nMap\t2\t100\t200', [300, 200]],
  ['no header, and a tax in the amounts', 'Logo\t1\t500\t8%\t540\nMap\t1\t100\t0%\t100', [500, 100]],
  ['no header, and a tax on top', 'Logo\t1\t500\t8%\t500', [500]],
  ['no header, and a tax behind the amount', 'Cards\t10\t5\t50\t8%', [50]],
  ['no header, and a discount', 'Logo\t1\t500\t8%\t460', [460]],
  ['no header, a discount and a tax', 'Logo\t1\t500\t10%\t8%\t486', [450]],
  ['no header or signs, a discount and a tax', 'A1\tLamp\t2\t50\t10\t8', [90], 1],
  ['no header, and a discount before a note', 'Logo\t1\t500\t8%\tPhase 2', [460], 1],
  ['no header, and an amount that fits no percentage', 'Logo\t1\t500\t8%\t700\nMap\t1\t500\t8%\t€540', [500], 1],
  ['no header, items and prices', 'Hosting\t50\nLogo design\t1200\nTotals\t1250', [50, 1200], 1],
  [
    'thousands beside a decimal comma',
    'Item\tQty\tPrice\tTotal\nText\t18.250\t0,12\t2.190,00\nMap\t1,5\t1.234',
    [2190, 1851],
  ],
  ['hours with three decimals', 'Item\tQty\tPrice\nAdvice\t2.500\t1,200', [3000]],
  ['pounds', 'Item\tQty\tPrice\nLogo\t1\t£1,200.50\nMap\t2\t£ 85.00', [1200.5, 170]],
  ['euros behind the amount', 'Item\tPrice\nLogo\t3.375,00 €\nMap\t12,50 €\nPen\t1,200 €', [3375, 12.5, 1.2]],
  ['blanks between thousands', 'Item\tPrice\nLogo\t1\u202f234,56\nMap\t12 000 kr', [1234.56, 12_000]],
  ['Swiss francs', "Item\tPrice\nLogo\tCHF 1'234.50\nMap\tCHF 50.–", [1234.5, 50]],
  ['rupees', 'Item\tPrice\nLogo\t₹ 1,00,000.00\nMap\tRs. 45,000/-', [100_000, 45_000]],
  ['flour beside a decimal comma', 'Flour\t1,200\t12,50', [15]],
  ['euros with a mark before three digits', 'Item\tPrice\nLogo\t€1.200\nMap\t€1,800', [1200, 1800]],
  ['cents', 'Item\tPrice\nPen\t50¢', [], 1],
  [
    'pages beside prices without a sign',
    'Item\tPages\tQty\tPrice\nFlyer\t10,12\t1,200\t0.50\nMap\t3\t5\t12.50',
    [600, 62.5],
    1,
  ],
  ['one slip among decimal points', 'Item\tPrice\nLogo\t1,500.00\nMap\t1,500\nPen\t99,95', [1500, 1500, 99.95]],
  ['euros with a decimal point', 'Item\tPrice\nLogo\t€1.200\nMap\t€12.50', [12.5], 1],
  ['a list of numbers beside dollars', 'Item\tPages\tQty\tPrice\nFlyer\t1,2\t1,200\t$0.50', [600], 1],
  [
    'nothing, blanks and credits',
    'Item,Qty,Price\nSetup,1,$ -\nMap,-,50\nCredit,1,(100.00)\nRefund,1,"59,40-"',
    [0, 50, -100, -59.4],
  ],
  ['a price that includes the tax', 'Item,Qty,Unit price ex VAT,VAT,Total inc VAT\nLamp,3,100,60,360', [300]],
  ['only gross prices', 'Item,Price incl. VAT\nLamp,120', [0], 1],
  ['tax rates that are all blank', 'Product,Unit Cost,Tax rate\nLogo,$895,\nMap,$50,', [895, 50]],
  ['totals that may include the tax', 'Service,Tax,Total\nMowing,$8.25,$108.25', [108.25], 1],
  ['a net amount behind the total', 'Item,Total,VAT,Net\nLamp,360,60,300', [300]],
  ['two quantities', 'Equipment,Qty,Days,Day rate\nTent,2,3,50', [100], 1],
  ['a title above its headings', 'Estimate for Smith, Jan 5\nDescription\tQty\tPrice\nDeck\t2\t$850', [1700]],
  ['tabs that keep zeros', 'Item,Qty,Order no.,Price\nLogo,1,"\t0012",500', [500]],
  ['services for taxes below a sum', 'Item,Amount\nLogo,500\nSubtotal,500\nVAT quarterly returns,320', [500, 320], 1],
  ['net amounts', 'Item,Net,VAT,Total\nLamp,300,60,360', [300]],
  ['GST in the total', 'Item,Qty,Price,GST,Total\nLamp,3,100,30,330', [300]],
  ['a tax above the total, without its rate', 'Item,Amount\nLamp,100\nVAT,20\nTotal,120', [100], 2],
  [
    'amounts that prove numbers with units',
    'Item,Hours,Rate,Amount\nLogo,6 hrs,$95/h,$570\nMap,2 hrs,$95/h,$570',
    [570],
    1,
  ],
  ['amounts that prove which column is the quantity', 'Item,Nights,Price,Total\nRoom,3,80,240\nBus,1,9,9', [240, 9]],
  [
    'the numbers of payments',
    'No.,Description,Price,Total to date\n1,Retainer,500,500\n2,Retainer,500,"1,000"',
    [500],
    1,
  ],
  ['a time zone', 'Task,Start (PST),Hours,Rate\nCall,9:00,1.5,100\nReport,,2,100', [150, 200]],
  ['a price that includes something else', 'Service,Fee (incl. travel)\nWorkshop,900', [900]],
  ['a French discount', 'Article;Quantité;Prix;Rabais\nLampe;2;50,00;10 %', [90]],
  ['a German discount', 'Artikel;Menge;Einzelpreis;Rabatt\nFarbe;10;24,90;10 %', [224.1]],
  [
    'taxes with other words',
    'Item,Amount\nLogo,500\nSubtotal,500\nEstimated tax,41.25\nTotal tax,41.25\nTotal,541.25',
    [500],
    4,
  ],
  ['Spanish headings', 'Concepto;Cantidad;Importe\nLogo;2;50,00', [50]],
  ['French headings', 'Article;Quantité;Prix\nLogo;2;50,00', [100]],
  ['headings that nobody knows', 'Ding;Zahl;Wert\nLogo;2;50,00', [100], 1],
  ['no header, and shares behind prices', 'Deposit,3000,30%\nFinal,7000,70%', [3000, 7000]],
  ['no header, and the quantity behind the price', 'Lamp\t$12.50\t4\t$50.00', [50]],
  ['no header, and shares behind dollars', 'Deposit\t$3,000\t30%\nFinal\t$7,000\t70%', [3000, 7000]],
  ['no header, and a name like an amount', 'INS-1\tR19\t12\t45.00', [540]],
  ['no header, and blanks around the amounts', 'Poster\t $2,231.00 \nMap\t $223.55 ', [2231, 223.55]],
  ['no header, and the quantity last', 'Lamp\t$12.50\t4', [50]],
  ['no header, and a tax behind no discount', 'Logo\t1\t500\t\t8%', [500]],
  ['no header, and prices that are repeated', 'Logo\t500\t500\nMap\t80\t80', [500, 80]],
  ['no header, yards and amounts', 'Mulch\t3 yards\t68\t204\nSoil\t\t40\t40', [204, 40]],
  ['no header, and money that is no discount', 'Logo\t1\t$500\t$50', [], 1],
  ['no header, and numbers in front of the names', '1\tWedding cake\t400\n2\tTable, 6 seats\t90', [400, 90]],
  ['typed amounts', 'Roof repair, $12,500.00\nLogo design, 1,200\nGutters, $850', [12_500, 1200, 850]],
  ['typed amounts below headings', 'Item, Price\nRoof repair, $12,500\nLogo design, $1,200', [12_500, 1200]],
  ['typed amounts without blanks', 'Item,Price\nRoof repair,$12,500', [12_500]],
  ['a quantity behind a whole price', 'Item,Price,Qty\nBolt,$4,500', [2000]],
  ['a flat fee among hours', 'Task\tHours\tRate\tCost\nDesign\t8\t$125\t$1,000\nPhones\t-\t-\t$700', [1000, 700]],
  ['headings that only the amounts explain', '项目\t工时\t单价\t小计\n后端\t80小时\t¥500\t¥40,000', [40_000]],
  ['a discount in dollars', 'Item\tQty\tPrice\tDiscount\nLamp\t2\t$50\t$10', [90]],
  ['discounts of half the price', 'Item,Qty,Price,%\nLamp,2,50,50%\nCup,1,5,50%', [50, 2.5]],
  ['discounts that only the amounts explain', 'Item,Qty,Price,Discount,Total\nLamp,2,50,10,90\nCup,1,5,1,4', [90, 4]],
  [
    'credits that their names tell',
    'Item,Price\nLogo,500\nVolume discount (10%),50\nMinus samples,20',
    [500, -50, -20],
    2,
  ],
  [
    'items that sound like credits',
    'Item,Price\nDiscount cards,80\nLess than truckload,200\nMinus-cold freezer,900',
    [80, 200, 900],
  ],
  ['three round prices', 'Item,Price\nGold,300\nSilver,200\nBronze,100', [300, 200, 100]],
  ['a label right before its amount', 'Item,Qty,Price,Amount\nLamp,2,50,100\n,,Shipping,12\n,,Total,112', [100, 12], 1],
  [
    'a deposit that the balance proves',
    'Item,Amount\nLogo,500\nTotal,500\nDeposit,-200\nBalance due,300',
    [500, -200],
    2,
  ],
  ['a quantity in front of the names', '2\tLogo\t500\t1000\n1\tMap\t90\t90', [1000, 90]],
  ['row numbers in front of the names', '1\tLogo\t500\n2\tMap, 2 sheets\t90', [500, 90]],
  ['numbers in front of the names that may be quantities', '2\tBanner\t$40', [], 1],
  ['a blank among rows with a quantity', 'Paint, 40\nLabor, 2, $1,050', [40, 2100]],
  ['a subtotal on top of fees', 'Item,Amount\nSubtotal,25\nDelivery,5\nTotal,30', [25, 5], 1],
  ['a tax above all items', 'Service,Fee\nTax,300\nAudit,200', [300, 200]],
  [
    'an item that may be a sum on top',
    'Item,Qty,Price,Amount\nRoof,,,500\nTiles,10,30,300\nFoam,10,20,200',
    [500, 300, 200],
    1,
  ],
  ['prices that are only headed by their currency', 'File,Title,USD\na.csv,Acta,2690\nb.csv,Acta B,2600', [2690, 2600]],
  ['a discount within a name', 'Item\tPrice\nLogo (10% discount)\t450\nCards, 10% discount\t90', [450, 90]],
  ['a credit beside cents', 'Item,Qty.,Price each,Net amount\nFilter,750,0.10,75\nRefund,1,-1,-1', [75, -1]],
  [
    'a flat fee among amounts with their tax',
    'Item\tQty\tPrice\tVAT\tTotal\nLamp\t2\t$50\t20%\t$120\nDelivery\t-\t-\t20%\t$60',
    [100, 50],
  ],
  ['cents beside a stock', 'Item,Qty,Price,Stock\nFlyer,2000,0.03,55', [60]],
  ['a nameless sum of one row', 'Nazwa\tIlość\tCena\tSuma\nKubek\t7\t$294\t$2058\nOgółem\t\t\t$2058', [2058, 2058], 1],
  ['one row and what is payable', 'Service,Amount\nWeb design,1500\nAmount payable,1500', [1500], 1],
  ['a net amount below one row', 'Service,Amount\nWeb design,1500\nNet amount,1500', [1500], 1],
  ['two equal halves', 'Milestone,Amount\n50% upfront,1500\nBalance due on completion,1500', [1500, 1500]],
  [
    'a service that sounds like a payment',
    'Item,Amount\nPayment gateway setup,1500\nBalance on completion,1500',
    [1500],
    1,
  ],
  ['halves that the total counts', 'Item,Amount\nDeposit,3000\nRemaining balance,3000\nTotal,6000', [3000, 3000], 1],
  ['a deposit below a total with GST', 'Item,Amount\nGlass,500\nTotal (incl. GST),500\nDeposit 50%,250', [500, 250], 2],
  ['a discounted price before the total', 'Item,Qty,Price,Discount,Net price,Total\nLamp,4,50,10%,45,180', [180]],
  [
    'shares of the price under a renamed “Amount”',
    'Phase,Fee,Complete,Amount\nDesign,20000,25%,5000\nBuild,30000,40%,12000',
    [5000, 12_000],
    1,
  ],
  [
    'two counts that make the amounts',
    'Equipment,Qty,Days,Day rate,Total\nCamera,1,3,500,1500\nLens,2,3,80,480',
    [1500, 480],
    1,
  ],
  [
    'a deposit below the total of a package',
    'Item,Amount\nCoverage,2800\nAlbum,750\nPackage total,3550\nRetainer (30%),1065',
    [2800, 750, 1065],
    2,
  ],
  ['a sum right behind its name', 'Item\tRooms\tRate\tTotal\nPaint\t3\t$200\t$600\nTotal\t$600', [600], 1],
  ['a gross amount before its discount', 'Item,Gross amount,Less,Due\nLogo,$200,$40,$160', [160]],
  ['an Italian discount', 'Articolo;Quantità;Prezzo;Sconto\nLampada;2;50,00;10 %', [90]],
  ['a Spanish tax on income', 'Concepto;Importe\nLogo;500,00\nIRPF 15%;75,00\nTotal;425,00', [500], 2],
  [
    'a flat fee among amounts with their amounts of tax',
    'Item,Price,VAT,Total\nLamp,50,10,60\nDelivery,,5,30',
    [50, 25],
  ],
  [
    'a flat fee among amounts with their tax, of which only the number is told',
    'Item,Price,GST,Total\nLamp,100,18,118\nChair,50,18,59\nPost,,18,59',
    [100, 50, 50],
  ],
  ['a day off', 'Day,Hours,Rate\nFriday,4,95\nSaturday,0,95\nCall,,95', [380, 95], 1],
  ['a day off without a task', 'Date,Task,Hours,Rate\nJune 5,Moving,4,95\nJune 6,,0,95', [380], 1],
  ['an amount that proves one piece', 'Item,Qty,Price,Amount\nLamp,0,95,95', [95]],
  ['a deposit and a balance with its share', 'Milestone,Amount\nDeposit (50%),500\nBalance (50%),500', [500, 500]],
  [
    'two halves that are due one after the other',
    'Milestone,Amount\n50% due at signing,500\n50% due on completion,500',
    [500, 500],
  ],
  ['shares of a deposit and its balance', 'Stage,%,Amount\nDeposit,50%,500\nBalance,50%,500', [500, 500]],
  ['a balance that is due later', 'Stage,Due,Amount\nDeposit,now,500\nBalance,on completion,500', [500, 500]],
  ['a fee that is due', 'Class,Fee,Status\nMay lessons,160,paid\nJune lessons,160,due 6/30', [160, 160]],
  ['a note in front of the fee', 'Class,Status,Fee\nMay lessons,paid,160\nJune lessons,due 6/30,160', [160, 160], 1],
  ['a note that may tell of a sum', 'Class,Fee,Notes\nLessons,160,\nPlease pay,160,due 6/30', [160, 160], 1],
  ['a deposit that is due now', 'Item,Amount\nDeposit,500\nAmount due before work begins,500', [500], 1],
  ['a deposit that comes back', 'Item,Amount\nDamage deposit,500\nDue before the event,500', [500], 1],
  ['a sum among statuses', 'Date,Task,Status,Amount\nJune 1,Mowing,unpaid,80\nJune 30,,Amount due,80', [80], 1],
  ['a rush fee beside cents', 'Job,Words,Rate,Net,Rush,Total\nText,12000,0.12,1440,50,1490', [1440], 1],
  ['a sum behind its amount', 'Item,Amount,Notes\nLamp,500,\nThank you!,540,Balance due', [500], 1],
  ['a deposit for a wedding', 'Item,Amount\nDeposit,500\nBalance due for the wedding,500', [500], 1],
  ['a share that is due now', 'Item,Amount\nDeposit (50%),500\nBalance due now (50%),500', [500], 1],
  ['a deposit and its tax', 'Item,Amount\nDeposit,500\nBalance due (incl. 10% GST),550', [500], 1],
  ['what is due beside a thank-you', 'Item,Qty,Amount\nMoving,1,500\nThank you!,Balance due,500', [500], 1],
  ['a sum behind its hours', 'Hours,Task,Amount\n10,Tiling,550\n10,Total labor,550', [550], 1],
  [
    'a flat fee beside rounded hours and amounts of GST',
    'Task,Hours,Rate,GST,Total\nWiring,1.67,84,14,154\nPermit,,,2,22',
    [140.28, 20],
  ],
  ['a setup fee beside cents', 'Item,Qty,Price,Setup,Total\nLabel,500,0.10,50,100', [], 1],
  ['addresses', 'Address,Service,Price\n14 Oak St,Gutters,50', [50]],
  ['visits to each address', 'Service,Visits per address,Price\nGutters,2,50', [50], 1],
  ['a deposit to start', 'Payment,Amount\nDeposit to start work,500\nBalance on completion,500', [500, 500]],
  ['a payment to date', 'Payment,Amount\nPayment to date,500\nBalance on completion,500', [500], 1],
  [
    'a first half and two quarters',
    'Payment,Amount\nSigning,500\nDue at framing,250\nDue at completion,250',
    [500, 250, 250],
  ],
  [
    'an invoice’s head',
    'Customer no.\t77\nInvoice no.\t1044\nAmount due\t$275\nItem\tAmount\nOutside\nGutters\t$275',
    [0, 275],
    1,
  ],
  [
    'items with numbers in their names',
    'Apt #1\t1200\nApt #2\t1200\nExtras\tPrice\nParking\t100',
    [1200, 1200, 100],
    1,
  ],
  ['Dutch hours in front of the rate', 'Van;Tot;Totaal;Uurtarief\n9:00;12:00;3;100', [300], 1],
  ['an item with a number above headings', 'Desk no. 4\t$300\nItem\tAmount\nLamp\t$50', [300, 50], 1],
  ['a Dutch total', 'Omschrijving;Uren;Totaal\nVerf;3;120', [120]],
  [
    'costs and times behind the selling price',
    'Item,Qty,Price,Total,Cost,Cost total,Min each,Total min\nSign,4,52,208,35,140,15,60\nLamp,2,95,190,60,120,20,40',
    [208, 190],
  ],
  ['a price for each metre', 'Item,Qty,Price/m\nCable,50,4.80', [240]],
  ['a markup in the price', 'Item,Cost,Markup,Price\nTiles,100,20%,120\nGrout,50,10%,55', [120, 55], 1],
  ['marks that say nothing of what is due', 'Item,Price,Taxable,Member\nLamp,50,yes,x\nBook,20,no,', [50, 20]],
  ['a deposit that was taken off below the total', 'Item,Amount\nLogo,500\nTotal,500\nDeposit,-200', [500, -200], 1],
  ['a plan of payments alone', 'Payment,Amount\nPayment 1,500\nPayment 2,250\nPayment 3,250', [500, 250, 250]],
  ['a plan that doubles', 'Payment,Amount\nPayment 1,400\nPayment 2,400\nPayment 3,800', [400, 400, 800]],
  [
    'a plan by steps of the work',
    'Payment,Amount\nDue at signing,600\nDue at framing,600\nDue at completion,1200',
    [600, 600, 1200],
  ],
  [
    'a balance that was paid since',
    'Item,Price\nLast balance,250\nPayment received,-250\nRent,300\nWater,200',
    [250, -250, 300, 200],
  ],
  ['a plan that has begun', 'Payment,Amount\nDeposit paid,600\nPayment 2,600\nFinal payment,600', [600, 600, 600]],
  ['halves from the start', 'Payment,Amount\nDue at start,500\nDue at completion,500', [500, 500]],
  ['a refundable deposit', 'Item,Price\nMarquee,900\nTables,120\nDeposit (refundable),200', [900, 120, 200]],
  ['a rent with its deposit', 'Item,Price\nRent,1200\nParking,50\nDeposit,1200', [1200, 50, 1200]],
  [
    'two weeks of the same work',
    'Item,Price\nMow,90\nRake,60\nWeek 1 total,150\nMow,90\nRake,60\nWeek 2 total,150',
    [90, 60, 90, 60],
    2,
  ],
  [
    'a deposit and a balance with the tax',
    'Item,Price\nCamera,920\nVAT,184\nTotal,1104\nDeposit paid,200\nBalance due,904',
    [920, 200],
    4,
  ],
  ['a deposit that is passed on', 'Item,Price\nPlanning,2500\nDeposit for the venue,1000', [2500, 1000]],
  ['a deposit as high as the rent', 'Item,Price\nRent,1200\nDeposit,1200', [1200, 1200]],
  ['deposit slips below a sum', 'Item,Price\nCheques,80\nSubtotal,80\nDeposit slips,20', [80, 20], 1],
  [
    'costs beside totals of several rows',
    'Item,Qty,Unit cost,Total cost,Balance,Total to date,Order total\nLamp,2,50,100,100,300,120\nCup,5,4,20,120,320,120',
    [100, 20],
  ],
  ['weights and stock beside amounts', 'Item,Weight,Qty,Price,Amount,Stock\nBolt,0.5,10,2,20,340', [20]],
];
// A sheet without a fourth entry must be read without any message. The number counts questions as
// well as rows left out: two days at a fee of 750 are billed as 1500, and still one message is
// expected. Where a total holds the tax, the net is billed, because the invoice adds the tax
// itself. Two lamps at 50 with a VAT of 20 and a total of 120 give 100, and a delivery with only
// 20% and $60 gives 50, as 50 × 1.2 is 60.
it.each(SHEETS)('bills a sheet with %s', (_, text, amounts, left = 0) => {
  // The text is the only input. No language or number format is passed along, so the decimal mark
  // has to be told from the sheet itself. “1,200” beside “12,50” is 1.2, which makes flour cost
  // 15. “€1.200” beside “€1,800” is 1200, but beside “€12.50” it may be either, and that row is
  // left out with a message rather than billed at a guess.
  const { lines, errors } = parseLineItems(text);
  // An exempt invoice at 0 % keeps taxes out of the comparison. The amounts are those that would
  // be billed, not quantity times price as read: 1.33 hours at 75 make 99.75, but the sheet says
  // 100, and 100 must come out. The list is compared as a whole, so a row that is missing, added
  // or moved fails too, even where the sum would stay the same.
  expect(invoiceLinesToApi(lines, true, 0).map(({ amount }) => amount)).toEqual(amounts);
  // Only the number of messages counts here, which keeps this table free of wording. It still
  // catches a row that is dropped silently: where “1.200” may be a thousand or a little more than
  // one in both rows of a sheet, no line comes out and two messages must.
  expect(errors).toHaveLength(left);
});

// Rows are counted from 1 with the headings among them, as a spreadsheet shows them. The lamp is
// therefore in row 2, though it is the first item. Its two pieces at 50 make 100, not the 150 of
// the sheet, and neither figure is chosen over the other.
it('names the rows that it leaves out', () => {
  // The whole list is compared, so these two messages have to come in the order of the rows and
  // with nothing else. The total is recognised as a sum although the one row that it adds up was
  // itself left out.
  expect(parseLineItems('Item,Qty,Price,Amount\nLamp,2,50,150\nTotal,,,150').errors).toEqual([
    'Row 2: quantity × price does not make the amount.',
    'Row 3: “Total” adds up other rows, and was left out.',
  ]);
});

/**
 * `row` is the row of the first payment named, counted with the headings, and `names` brings its
 * own quotation marks and commas. Several payments share one message: a deposit in row 3 and a
 * balance in row 5 are both named under “Row 3”, and an ordinary item between them is not.
 */
const mayPay = (row: number, names: string) =>
  `Row ${row}: ${names} may pay for the rows above. If so, remove what is still due, and give the rest a minus.`;

// Each case has the rows, the number of lines billed and one message that must be among those
// given. What matters is how sure the reading is. “Total” at 450 below 500 and 50 is left out,
// though the rows make 550, and the difference is reported. “Order total” at 780 below 500 and 300
// stays billed, since nothing proves that it is a sum, and the user is asked. “Doors” at 90 is
// asked about only because of the numbers: the 50 and 40 below it make 90.
it.each([
  ['Logo,500\nMap,50\nTotal,450', 2, 'Row 4: “Total” is 450, but the rows above make 550. Check their amounts.'],
  [
    'Setup,400\nDesign,900\nOne-time value,1300',
    3,
    'Row 4: “One-time value” may add up the rows above it. If so, remove it.',
  ],
  ['Logo,500\nMap,300\nOrder total,780', 3, 'Row 4: “Order total” may add up other rows. If so, remove it.'],
  [
    'Logo,500\nEstimated tax,40\nTotal,540',
    2,
    'Row 3: “Estimated tax” may be a tax, which the invoice adds itself. If so, remove it.',
  ],
  ['Logo,500\nDeposit paid,200\nBalance,300', 3, mayPay(3, '“Deposit paid”, “Balance”')],
  [
    'Kitchen total,12000\nCabinets,8000\nCounter,4000\nDeposit,6000',
    4,
    'Row 2: “Kitchen total” may add up the rows below it. If so, remove it.',
  ],
  [
    'Roof,500\nTiles,300\nFoam,200\nDoors,90\nOak,50\nPine,40',
    6,
    'Row 5: “Doors” may add up the rows below it. If so, remove it.',
  ],
  [
    'Framing,18000\nRetainage (10%),1800\nNet amount payable,16200',
    3,
    mayPay(3, '“Retainage (10%)”, “Net amount payable”'),
  ],
  [
    'Logo,500\nMap,on request\nTotal project cost,900',
    2,
    'Row 4: “Total project cost” may add up other rows. If so, remove it.',
  ],
  [
    'Contract total,24000\nDeposit,6000\nAt framing,12000\nOn completion,6000',
    4,
    mayPay(3, '“Deposit”, “At framing”, “On completion”'),
  ],
  ['Deck,9000\nDeposit,3000\nAt framing,4000\nAt the end,2000', 4, mayPay(3, '“Deposit”, “At framing”, “At the end”')],
  [
    'Naming,4500\nIdentity,7500\nProject total,12000\nDesign approved,6000\nLaunch,6000',
    4,
    mayPay(5, '“Design approved”, “Launch”'),
  ],
  ['Work,1000\nLess 10% retainage,100\nPayment due,900', 2, 'Row 3: “Less 10% retainage” was taken off.'],
  [
    'Logo,500\nTotal,500\nAccount no.,12345678',
    2,
    'Row 4: “Account no.” stands below “Total”. If it is no item, remove it.',
  ],
])('asks about a row that may be wrong: %j', (rows, billed, question) => {
  // The headings are put in front here, so the first row of a case is row 2 in its message.
  const { lines, errors } = parseLineItems(`Item,Amount\n${rows}`);
  // Other messages may stand beside the expected one. In the case with the estimated tax, the
  // total of 540 is not billed either, and the table leaves open what is said about it.
  expect(errors).toContain(question);
  // The number shows whether a doubtful row is kept or dropped, which the message alone would not
  // prove. Payments below the work stay billed until the user decides: a logo at 500, a deposit of
  // 200 and a balance of 300 give three lines, although together they charge the work twice.
  expect(lines).toHaveLength(billed);
});

// Undefined means that a line follows the invoice's rate, while 0 is a rate of its own, so the two
// must not be mixed up. A blank beside rates such as 20% gives 0. If both rows have 20%, neither
// keeps a rate. Two rates for one row are added: 14 and 14 make 28. A percentage is not a tax
// merely because it is there: 30% beside 3000 is a share of the whole, and 10% between 100 and 90
// is a discount, so these leave the rates undefined.
it.each([
  ['Item,Price,VAT\nLeaflet,100,0%\nLogo,243,20%\nMap,9,exempt\nPen,5,', [0, 20, 0, 0]],
  ['Item,Price,VAT\nAdvice,100,Reverse charge\nBread,9,GST free\nBook,200,20%', [0, 0, 20]],
  ['Item,Price,VAT 20%\nLogo,200,40\nLeaflet,100,0', [undefined, 0]],
  ['Item,Price,CGST rate,SGST rate\nCement,100,14,14\nBook,50,,', [28, 0]],
  ['Item,Price,VAT,Total\nLogo,200,40.00,240\nLeaflet,100,0.00,100', [undefined, 0]],
  ['Item,Price,VAT\nLogo,200,20%\nMap,100,20%', [undefined, undefined]],
  ['Logo\t1\t500\t8%\t540\nMap\t1\t100\t0%\t100', [8, 0]],
  ['Milestone,%,Price\nStart,30%,3000\nLaunch,70%,7000', [undefined, undefined]],
  ['Lamp\t2\t50\t10%\t90\nCup\t3\t5\t15', [undefined, undefined]],
])('gives lines their own tax rates where the sheet has several: %j', (text, rates) => {
  // The rates are read from the lines themselves. Sent through `invoiceLinesToApi`, a line without
  // a rate would get the invoice's, and undefined could no longer be told from a number.
  expect(parseLineItems(text).lines.map(({ taxPct }) => taxPct)).toEqual(rates);
});

// A sign in a cell or a code in a heading is enough to tell the currency. A dollar sign is not, as
// several currencies share it, and “CAD 2” in the name of an item must not settle the matter. A
// tax column alone does not mean that the sheet has taxes either: with 0 in one row and a blank in
// the other, `hasTaxes` is expected to be false.
it.each([
  ['Item,Price\nLogo,£5', { currency: '£', hasTaxes: false }],
  ['Item,Amount EUR,VAT\nLogo,5,1', { currency: 'EUR', hasTaxes: true }],
  ['SKU,Item,Price\nR12,CAD 2,$5', { currency: undefined, hasTaxes: false }],
  ['Item,Price,Tax\nLogo,$5,0\nMap,$5,', { currency: undefined, hasTaxes: false }],
])('tells the currency of a sheet, and whether it has taxes: %j', (text, told) => {
  // Only these two fields are compared. What the lines and messages of the same sheets look like
  // is left to the other tables.
  expect(parseLineItems(text)).toMatchObject(told);
});

/**
 * This ending is shared by the messages that list columns which were not read. The advice has to
 * work when followed: a column renamed to “Amount” must win over a “Total” that fits quantity
 * times price, which a later test checks with 112 against 100.
 */
const TO_CHANGE =
  'To use another column, name only that one “Amount”, “Price” or “Qty”, and import again with “Replace”.';
// These sheets can be read in more than one way, so they are billed in one and the user is told
// which. Hours beside “Cost” make it a price for each hour, but beside “Pay” an amount for all.
// Where numbers can decide, they do: 240 words at 0.12 make 28.80, so “Subtotal” is billed and the
// “Total” of 40 is named as not read. With both cost and selling columns that add up, the first
// pair is billed and the second is named. Payments that match the work above them are asked about,
// not removed.
it.each([
  ['Item,Words,Unit,Price\nLogo,3,page,400', `Billed: “Price”. Not read: “Words”. ${TO_CHANGE}`],
  [
    'Invoice\tTotal\tPaid\tBalance due\nRoof\t$12,500\t$5,000\t$7,500',
    `Billed: “Total”. Not read: “Paid”, “Balance due”. ${TO_CHANGE}`,
  ],
  [
    'Work,Previous,This period,Stored,Total to date\nRoof,600,200,50,850\nTrim,0,100,0,100',
    `Billed: “Total to date”. Not read: “Previous”, “This period”, “Stored”. ${TO_CHANGE}`,
  ],
  [
    'Item\tQty\tPrice\tTotal\tWith shipping\nLamp\t2\t$50\t$100\t$112',
    `Billed: “Total”. Not read: “With shipping”. ${TO_CHANGE}`,
  ],
  [
    'Task\tHours\tCost\nDesign\t8\t$400',
    '“Cost” was read as the price of one hour. If it is for all, name it “Amount”, and import again with “Replace”.',
  ],
  [
    'Task\tHours\tPay\nDesign\t8\t$400',
    '“Pay” was read as the amount for all. If it is the price of one, name it “Price”, and import again with “Replace”.',
  ],
  [
    'Material\tQty\tCost\nStuds\t24\t$95.76',
    '“Cost” was read as the price of one. If it is for all, name it “Amount”, and import again with “Replace”.',
  ],
  ['Item,Qty,Price per 100\nLabel,500,25', '“Price per 100” was read as the price of one. Correct the prices.'],
  ['Hosting, 2026, $120', 'Numbers such as 2026 were read as quantities. Check the lines.'],
  [
    'Item,Qty,Price,Discount\nLamp,2,50,1.50',
    '“Discount” was read in percent. If it holds amounts, write them as “$5”, and import again with “Replace”.',
  ],
  [
    'Item\tVAT\tTotal\nDelivery\t20%\t$60',
    'The amounts may include the tax, which the invoice adds itself. Check them.',
  ],
  ['Item,Total,Disc %,Due\nLogo,200,20%,160\nMap,50,0%,50', `Billed: “Total”. Not read: “Disc %”, “Due”. ${TO_CHANGE}`],
  [
    'Item,Qty,Unit cost,Total cost,Unit price,Total price\nSign,4,35,140,52,208\nLamp,2,60,120,95,190',
    `Billed: “Total cost”. Not read: “Unit price”, “Total price”. ${TO_CHANGE}`,
  ],
  [
    'Text,Words,Rate,Subtotal,Total\nDiploma,240,0.12,28.80,40\nManual,1000,0.12,120,120',
    `Billed: “Subtotal”. Not read: “Total”. ${TO_CHANGE}`,
  ],
  [
    'Work,Price\nTotal cost,1200\nDeposit paid,400\nRemaining balance,800',
    mayPay(3, '“Deposit paid”, “Remaining balance”'),
  ],
  ['Payment,Amount\nContract total,1000\nDeposit,500\nBalance,500', mayPay(3, '“Deposit”, “Balance”')],
  [
    'Work,Price\nTiles,900\nPlumbing,600\nDue at signing,500\nTiles are in,500\nDue at completion,500',
    mayPay(4, '“Due at signing”, “Tiles are in”, “Due at completion”'),
  ],
  [
    'Work,Price\nDeck,9000\nDeposit,3000\nRailing,500\nBalance on completion,6500',
    mayPay(3, '“Deposit”, “Balance on completion”'),
  ],
  [
    'Work,Price\nDeck,9000\nDeposit for materials,3000\nDue at completion,6000\nRailing,500',
    mayPay(3, '“Deposit for materials”, “Due at completion”'),
  ],
  ['Work,Price\nLogo,500\nDeposit paid,200', mayPay(3, '“Deposit paid”')],
  [
    'Role,Hours,Pay rate,Pay total,Bill rate,Bill total\nWelder,40,28,1120,42,1680\nFitter,32,30,960,45,1440',
    `Billed: “Pay total”. Not read: “Bill total”. ${TO_CHANGE}`,
  ],
  [
    'Phase,Fee,% complete\nDesign,8000,100%\nPermits,12000,60%',
    '“% complete” was not worked into the prices. If it changes them, correct them.',
  ],
  [
    'Item,Qty,Price,Markup,Total\nTiles,2,100,20%,200',
    '“Markup” was not worked into the prices. If it changes them, correct them.',
  ],
  [
    'Item\tQty\tPrice per 1,000\nFlyer\t5000\t48',
    '“Price per 1,000” was read as the price of one. Correct the prices.',
  ],
  [
    'Item,Qty,Price per 100,Total\nFlyer,500,48,\nCard,10,2,20',
    '“Price per 100” was read as the price of one. Correct the prices.',
  ],
  ['Item,Qty,Price/M\nFlyer,5000,48', '“Price/M” was read as the price of one. Correct the prices.'],
  [
    'Item,Qty,Price,Amount\nEngraving,20,12,240\nSetup,2,60,waived',
    'Row 3: “Setup” is billed, but its amount says “waived”. If nothing is due, remove it.',
  ],
  ['Item,Price,Due\nLogo,250,250\nTravel,,15', `Billed: “Price”. Not read: “Due”. ${TO_CHANGE}`],
  ['Logo: $500\nRoof repair,40', 'Row 1: the price stands in the name. Type it as the price.'],
])('asks once about what nothing in a sheet proves: %j', (text, question) => {
  // The list must hold this one message and no other. Three columns that were not read are named
  // in a single message, and a deposit and its balance do not get one each. A new check that also
  // speaks up for one of these sheets fails here, even if its message is true.
  expect(parseLineItems(text).errors).toEqual([question]);
});

// A column that sets rows apart may mean that some are not due, but it is not proof enough to drop
// them. “column 3” is the name given to a column that has values and no heading. The opposite
// cases are in the first table: “Taxable” and “Member” differ between rows as well and must bring
// no message, and neither must a status of “paid” and “due 6/30”.
it.each([
  ['Billable', 'Task,Billable,Hours,Rate\nHomepage,Yes,4,95\nCall,No,1,95'],
  ['Accepted', 'Option,Price,Accepted\nDeck,9000,✓\nFence,4000,'],
  ['Date paid', 'Class,Fee,Date paid\nMay,160,5/3/2026\nJune,160,'],
  ['column 3', 'Name\tFee\nAnna\t150\tpaid\nTom\t150'],
  ['Status', 'Job,Fee,Status\nMowing,80,done\nHedges,90,Cancelled by client'],
])('asks whether all rows are due where “%s” tells them apart', (heading, text) => {
  // There is one question for the whole sheet rather than one for each row, and its text promises
  // that every row is billed. If rows were ever dropped because of such a column, this wording
  // would have to change with it.
  expect(parseLineItems(text).errors).toEqual([
    `“${heading}” is not the same in all rows, but all are billed. Remove those that are not due.`,
  ]);
});

// Each name is tried in two sheets with opposite results, since a first payment means something
// different in a plan of payments than below an item. The list mixes several languages, and also
// has names that do not mention money at all, such as “Signing”.
it.each([
  '50% deposit due',
  'Non-refundable deposit',
  '50% down',
  '50% advance',
  '1st instalment',
  'Upfront deposit',
  'Retainer due at signing',
  'Acompte de 30 %',
  'Anzahlung bei Auftrag',
  'Anticipo',
  'Aanbetaling',
  'Signing',
  'Kick-off',
])('takes “%s” for a first payment', (name) => {
  // With two equal amounts, the second row is also the sum of all rows above it, and “due” makes
  // it sound like one. Only the name of the first row tells that these are two halves. Elsewhere,
  // 500 for a “Damage deposit” followed by 500 “Due before the event” is billed once.
  const { lines, errors } = parseLineItems(`Milestone\tAmount\n${name}\t1800\nDue at completion\t1800`);
  // Both results are compared at once, so a failure shows the messages next to the number of
  // lines. Two lines and no message are expected: the plan is clear enough to bill 3600 without a
  // question.
  expect([lines.length, errors]).toEqual([2, []]);
  // Below an item of 500, a payment of 200 may be a part of that 500 instead of something to add
  // to it. No balance follows that could prove either, so the name alone has to raise the
  // question.
  const below = parseLineItems(`Item\tAmount\nLogo\t500\n${name}\t200`);
  // Row 3 is right for each name, because the headings and the logo stand above it. Nothing else
  // may be reported, so the name must not be taken for a sum or a tax as well.
  expect(below.errors).toEqual([mayPay(3, `“${name}”`)]);
});

// A heading of “Amount” is the user's own choice and goes before what the numbers suggest. Two
// lamps at $50 fit the “Total” of 100, but 112 is billed, and the price becomes 112 / 2 = 56 so
// that quantity and price still make the amount. In the second sheet, 1150 wins over a net of 1000
// in the same way.
it.each([
  ['Item\tQty\tPrice\tTotal\tAmount\nLamp\t2\t$50\t$100\t$112', { qty: 2, unit_price: 56, amount: 112 }],
  ['Item\tNet\tMarkup\tAmount\nTiling\t1000\t150\t1150', { qty: 1, unit_price: 1150, amount: 1150 }],
])('bills the column that a person has renamed: %j', (text, line) => {
  // The list must have exactly one line, but that line may have further fields, such as its item
  // ID, which are not compared.
  expect(invoiceLinesToApi(parseLineItems(text).lines, true, 0)).toMatchObject([line]);
});

/**
 * This speaks for the whole sheet and has no row number. The lines are still imported with a price
 * of 0, so that it can be filled in: “A12” with a 5 becomes five pieces at 0.
 */
const NO_PRICES = 'No column gives a price. Fill in the prices.';
/**
 * Without a heading, a percentage behind the price may be something else, so a discount that is
 * read from it is announced. It can come together with the message above, as in “a,,2,,10%”, which
 * has no price either.
 */
const GUESSED_DISCOUNTS = 'The numbers behind the prices were read as discounts in percent. Check the lines.';
/**
 * This is the end of a message and begins in lower case, because “Row 4: ” or the like is put in
 * front. Unlike a sheet without prices, a single unreadable one, such as “?”, keeps its row from
 * being billed.
 */
const NO_PRICE = "the price can't be read. Write it as 1200 or 12.50.";

it.each([
  ['\uFEFFItem ID\tDescription\tQty\tPrice\r\nsetup\tSetup & handling\t1\t20', ['SETUP|Setup & handling|1|20|0']],
  ['Item ID\tDescription\tQty\tPrice\n\tPoster\t2\t40', ['POSTER|Poster|2|40|0']],
  ['SKU,Product,Qty,Price\nT1,Table,2,300', ['T1|Table|2|300|0']],
  ['Service,Unit,Qty,Room no.,Unit price,Disc\nAudit,hour,,9,"$1,200",5%', ['AUDIT|Audit|1|1200|5']],
  ['Service,Unit,Rate\nAudit,hour,90', ['AUDIT|Audit|1|90|0']],
  [
    'Item,Qty,Amount\nLogo,,$400\nCards,4,50\nMap,1,?',
    ['LOGO|Logo|1|400|0', 'CARDS|Cards|4|12.5|0', `Row 4: ${NO_PRICE}`],
  ],
  ['Amount\nDesk lamp,5\nA12,5', ['DESK-LAMP|Desk lamp|1|5|0', 'A12|A12|1|5|0']],
  ['A12\t5', ['A12|A12|5|0|0', NO_PRICES]],
  ['Widget;3;12,50', ['WIDGET|Widget|3|12.5|0']],
  ['Beratung;1,5;95,50', ['BERATUNG|Beratung|1.5|95.5|0']],
  ['"Design\nPhase 1"\t1\t$1,200\nSetup\t1\t20', ['DESIGN PHASE 1|Design Phase 1|1|1200|0', 'SETUP|Setup|1|20|0']],
  [
    'Item,Price\n"19"" rack, black",80\n24" Monitor,300',
    ['19"-RACK,-BL|19" rack, black|1|80|0', '24"-MONITOR|24" Monitor|1|300|0'],
  ],
  ['Poster;-2,5\nCredit;1;-200', ['POSTER|Poster|1|-2.5|0', 'CREDIT|Credit|1|-200|0']],
  ['Item ID,Description,Price\n100.234,TOP 5,9', ['100.234|TOP 5|1|9|0']],
  ['Client,Task,Hours,Rate\nAcme,Logo,2,50', ['LOGO|Logo|2|50|0']],
  ['Activity,Product/Service,Hours,Rate\nWork,Strategy,2,50', ['STRATEGY|Strategy|2|50|0']],
  ['Pos.;Bezeichnung;Menge;Preis\n1;Logo;2;50', ['LOGO|Logo|2|50|0']],
  ['Item,Sessions,Per person,Total price\nTour,14,$9,$126', ['TOUR|Tour|14|9|0']],
  ['Menu,Guests,Per person,Total\nLunch,40,25,1000', ['LUNCH|Lunch|40|25|0']],
  ['Menu,Per person,Guests,Total\nLunch,25,40,1000', ['LUNCH|Lunch|40|25|0']],
  ['Class,Tuition,Students,Total\nYoga,25,40,1000', ['YOGA|Yoga|40|25|0']],
  ['Task,Sessions,Single,Total\nYoga,40,25,1000', ['YOGA|Yoga|40|25|0']],
  [
    'Service\tVisits\tPer visit\tValue\nMowing\t1\t$50\t$50\nHedges\t3\t$30\t$90\nTravel\t\t\t$15',
    ['MOWING|Mowing|1|50|0', 'HEDGES|Hedges|3|30|0', 'TRAVEL|Travel|1|15|0'],
  ],
  ['Text,Words,Rate,Total\nManual,"5,240",0.11,576.40', ['MANUAL|Manual|5240|0.11|0']],
  ['Task,Qty,Price,Net,Service fee\nYoga,2,50,100,10', ['YOGA|Yoga|2|50|0']],
  ['Setup & handling', ['SETUP-&-HAND|Setup & handling|1|0|0', NO_PRICES]],
  ['Bolt,"1,000",2,\n,,,', ['BOLT|Bolt|1000|2|0']],
  ['a,,2,,10%', ['A|a|2|0|10', GUESSED_DISCOUNTS, NO_PRICES]],
  [
    'Item,Qty,Price,Disc\nA,two,1,\nB,1,€40,\nC,1,"1.200,00",\nD,1,5,101\nE,1,5,-1',
    ['B|B|1|40|0', 'C|C|1|1200|0', 'Row 2: invalid quantity.', ...[5, 6].map((row) => `Row ${row}: invalid discount.`)],
  ],
  ['Audit,March 2026,90\nDesk lamp,blue', ['AUDIT,-MARCH|Audit, March 2026|1|90|0', `Row 2: ${NO_PRICE}`]],
  ['Texts,900 words,$2', ['Row 1: invalid quantity.']],
  [
    'Widget,0,n/a\nWidget,0,10\n,,1,2',
    ['Row 1: invalid quantity.', 'Row 2: invalid quantity.', 'Row 3: missing description or item ID.'],
  ],
  [' \n', ['Nothing to import.']],
  ['SKU,Qty', ['No line items found.']],
])('reads %j', (text, expected) => {
  // Both results are needed, since a sheet can give lines and messages at once. A bad row does not
  // stop the others: “two” as a quantity costs row 2, and discounts of 101 and -1 cost rows 5 and
  // 6, while the two rows between them are imported.
  const { lines, errors } = parseLineItems(text);
  // Joining shows numbers without their trailing zeros, so “$1,200” appears as 1200 and “12,50” as
  // 12.5. A field that is undefined would leave an empty place, and so the 0 at the end proves
  // that a line without a discount has a real 0. The typed amount and the tax rate are not part of
  // the text, and a difference in them would go unnoticed here.
  const read = lines.map((line) => [line.sku, line.description, line.qty, line.unitPrice, line.discountPct].join('|'));
  // Lines and messages are compared as one list, which fixes the order within each and leaves no
  // room for an extra message. Row numbers start at 1 with or without headings: “Texts,900
  // words,$2” has none and is reported as row 1, while the first item below headings is row 2.
  expect([...read, ...errors]).toEqual(expected);
});
