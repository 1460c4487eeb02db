import { expect, it } from 'vitest';
import { parseLineItems } from './line-import';

it.each([
  ['\uFEFFItem ID\tDescription\tQty\tPrice\r\nsetup\tSetup & handling\t1\t20', ['SETUP|Setup & handling|1|20|0']],
  ['Item ID\tDescription\tQty\tPrice\n\tPoster\t2\t40', ['POSTER|Poster|2|40|0']],
  ['Service,Unit,Qty,Rate,Unit price,Disc\nAudit,hour,0,9,"$1,200",5%', ['AUDIT|Audit|1|1200|5']],
  ['Service,Unit,Rate\nAudit,hour,90', ['AUDIT|Audit|1|90|0']],
  ['Amount\nDesk lamp,5\nA12,5', ['DESK-LAMP|Desk lamp|1|5|0', 'A12|A12|5|0|0']],
  ['Widget;3;12,50', ['WIDGET|Widget|3|1250|0']],
  ['Setup & handling', ['SETUP-&-HAND|Setup & handling|1|0|0']],
  ['Bolt,"1,000",2,\n,,,', ['BOLT|Bolt|1000|2|0']],
  ['a,,x,1e999,10%', ['A|a|1|0|10']],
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
