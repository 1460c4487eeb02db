import { formatMoney } from '../lib/formats/money';
import { StatusPill } from './StatusPill';
import { Surface } from './Surface';

type BadgeTone = 'warning' | 'neutral' | 'info' | 'success';
type Badge = [text: string, tone: BadgeTone];

/** A summary card. */
export type MoneyMetric = { label: string; amount: number; detail: string; badge: string; badgeTone: BadgeTone };

/** Makes a summary card. `some` is the badge for a positive amount, `none` for zero. */
export function metric(label: string, amount: number, detail: string, some: Badge, none: Badge): MoneyMetric {
  const [badge, badgeTone] = amount > 0 ? some : none;
  return { label, amount, detail, badge, badgeTone };
}

const MetricBadge = ({ label, tone }: { label: string; tone: BadgeTone }) => (
  <StatusPill tone={tone}>{label}</StatusPill>
);

type MetricStripProps = {
  metrics: readonly MoneyMetric[];
  /** The accessible name of the section. */
  label: string;
  /** Classes for the grid. The default is three columns, which phones leave out. */
  className?: string;
  /** The cards keep their place but show no amount or badge, since a zero would read as a result. */
  loading?: boolean;
  /** Writes the amounts. The default is whole US dollars. */
  format?: (amount: number) => string;
  /** A sentence below the cards. */
  note?: string;
};

/** A row of summary cards. */
export const MetricStrip = ({
  metrics,
  label,
  className = 'grid-cols-3 max-md:hidden',
  loading,
  format = formatMoney,
  note,
}: MetricStripProps) => (
  <section aria-label={label} className={`grid gap-3 ${className}`}>
    {metrics.map(({ label: name, amount, detail, badge, badgeTone }) => (
      <Surface key={name} className="flex min-w-0 flex-col px-4 py-3.5">
        <div className="flex min-h-5 flex-1 items-start justify-between gap-x-2">
          <p className="pt-0.5 font-medium text-ink-2 text-xs">{name}</p>
          {!loading && <MetricBadge label={badge} tone={badgeTone} />}
        </div>
        <p className="figures mt-1.5 font-semibold text-2xl text-ink [overflow-wrap:anywhere]">
          {loading ? <span className="text-ink-3">—</span> : format(amount)}
        </p>
        <p className="mt-0.5 text-ink-3 text-xs">{detail}</p>
      </Surface>
    ))}
    {note && !loading && <p className="col-span-full text-ink-2 text-xs">{note}</p>}
  </section>
);
