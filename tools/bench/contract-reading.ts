import { runnerImport } from 'vite';
import type * as Reading from '../../src/contracts/read-contract.ts';
import { atMost, type Measure } from './measure.ts';

const READ_BYTES = 400_000;

/** Each is a beginning that leads a pattern on, and a piece whose repeats never let it finish. */
const HOSTILE: [start: string, repeated: string][] = [
  ...['1', ' ', '\n', '$', '%', '-', 'a', ',000', '1 ', '$1', '1%', '$ ', '1.', 'a is 1 ', 'sponsor'].flatMap(
    (piece): [string, string][] => [
      ['', piece],
      ['Invoices are sent to a@b.co cc the sponsor.\nTotal fee is $1', piece],
    ],
  ),
  ...['50%', '50% on', 'Design x 1', '1 Main St', '1 Main St Suite', 'cost', 'Invoices', '$1', 'Design:'].map(
    (start): [string, string] => [start, ' '],
  ),
  ['', 'May-June 2030 $1 per month\n'],
  ['', 'Design: $5.00 on signing\n'],
  ['', 'Design: $5\nOur fee is $5, paid 50% now, 50% later.\n'],
];

/** Reads hostile contracts of two sizes, in this process. Linear rules need ten times as long for the larger. */
export const contractReading: Measure = {
  name: 'contract reading',
  isTimed: true,
  async run() {
    const { module } = await runnerImport<typeof Reading>('./src/contracts/read-contract.ts');
    /** The clock ticks in whole milliseconds or coarser, so a short text is read as often as it fits into a long one. */
    function work(start: string, repeated: string, size: number) {
      const text = `${start.padEnd(size, repeated)}!`;
      const times = READ_BYTES / size;
      const before = process.threadCpuUsage();
      for (let done = 0; done < times; done++) module.readContractText({ billing_address: { line1: text } }, text);
      const { user, system } = process.threadCpuUsage(before);
      return (user + system) / 1000 / times;
    }
    const timed = HOSTILE.map(([start, repeated]) => {
      work(start, repeated, 20_000); // Warms up the patterns that this text reaches.
      const small = work(start, repeated, 20_000);
      const large = work(start, repeated, 200_000);
      return { text: JSON.stringify(start + repeated.repeat(3)), small, large };
    });
    const sum = (size: 'small' | 'large') => timed.reduce((all, row) => all + row[size], 0);
    const slowest = timed.sort((one, other) => other.large - one.large).slice(0, 5);
    const why = slowest
      .map(({ text, small, large }) => `${text}: ${small.toFixed(1)} and ${large.toFixed(1)} ms`)
      .join('\n');
    return [
      atMost('contract reading: 200 kB of hostile text against 20 kB', sum('large') / sum('small'), 15, '×', why),
    ];
  },
};
