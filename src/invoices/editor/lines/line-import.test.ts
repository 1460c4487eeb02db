import { expect, it } from 'vitest';
import { parseLineItems } from './line-import';

it.each([
  ['\uFEFFItem ID\tDescription\tQty\tPrice\r\nsetup\tSetup & handling\t1\t20', ['SETUP|Setup & handling|1|20|0']],
  ['Item ID\tDescription\tQty\tPrice\n\tPoster\t2\t40', ['POSTER|Poster|2|40|0']],
  ['Service,Unit,Qty,Rate,Unit price,Disc\nAudit,hour,0,9,"$1,200",5%', ['AUDIT|Audit|1|1200|5']],
  ['Service,Unit,Rate\nAudit,hour,90', ['AUDIT|Audit|1|90|0']],
  [
    'Item,Qty,Amount\nLogo,,$400\nCards,4,50\nMap,1,?',
    ['LOGO|Logo|1|400|0', 'CARDS|Cards|4|12.5|0', 'Row 4: invalid price.'],
  ],
  ['Amount\nDesk lamp,5\nA12,5', ['DESK-LAMP|Desk lamp|1|5|0', 'A12|A12|5|0|0']],
  ['Widget;3;12,50', ['WIDGET|Widget|3|12.5|0']],
  ['Beratung;1,5;95,50', ['BERATUNG|Beratung|1.5|95.5|0']],
  ['"Design\nPhase 1"\t1\t$1,200\nSetup\t1\t20', ['DESIGN PHASE 1|Design Phase 1|1|1200|0', 'SETUP|Setup|1|20|0']],
  [
    'Item,Price\n"19"" rack, black",80\n24" Monitor,300',
    ['19"-RACK,-BL|19" rack, black|1|80|0', '24"-MONITOR|24" Monitor|1|300|0'],
  ],
  ['Poster;-2,5\nCredit;1;-200', ['POSTER|Poster|1|-2.5|0', 'CREDIT|Credit|1|-200|0']],
  ['Setup & handling', ['SETUP-&-HAND|Setup & handling|1|0|0']],
  ['Bolt,"1,000",2,\n,,,', ['BOLT|Bolt|1000|2|0']],
  ['a,,2,,10%', ['A|a|2|0|10']],
  [
    'Item,Qty,Price,Disc\nA,two,1,\nB,1,€40,\nC,1,"1.200,00",\nD,1,5,101\nE,1,5,-1',
    [
      'Row 2: invalid quantity.',
      ...[3, 4].map((row) => `Row ${row}: invalid price.`),
      ...[5, 6].map((row) => `Row ${row}: invalid discount.`),
    ],
  ],
  ['Audit,hour,90\nDesk lamp,blue', ['Row 1: invalid quantity.', 'Row 2: invalid price.']],
  [
    'Widget,0,n/a\nWidget,0,10\n,,1,2',
    ['WIDGET|Widget|1|10|0', 'Row 1: invalid quantity.', 'Row 3: missing description or item ID.'],
  ],
  [' \n', ['Nothing to import.']],
  ['SKU,Qty', ['No line items found.']],
])('reads %j', (text, expected) => {
  const { lines, errors } = parseLineItems(text);
  const read = lines.map((line) => [line.sku, line.description, line.qty, line.unitPrice, line.discountPct].join('|'));
  expect([...read, ...errors]).toEqual(expected);
});
