import { CheckIcon } from '../../kit/icons';
import { PlovrinLogo } from '../../kit/PlovrinLogo';
import { useAddress } from '../../lib/address-bar';
import { BRAND_NAME, BRAND_TAGLINE } from '../../lib/build-settings';
import { Link } from '../../site-frame/Link';
import { PlovrinFooter } from '../../site-frame/PlovrinFooter';
import { HeroPicture } from '../landing/HeroPicture';
import { EarlyAccessForm } from './EarlyAccessForm';
import { earlyAccessSource } from './early-access-api';

const EARLY_ACCESS_BENEFITS = [
  {
    title: 'Contracts that become invoices',
    detail: 'Signed work stays connected to billing — no retyping, no lost threads.',
  },
  {
    title: 'Follow-ups without the chase',
    detail: 'Reminders and payment links so cash collection is not a side job.',
  },
  {
    title: 'Expenses in the same place',
    detail: 'Receipts to review to reimbursement, next to the work they belong to.',
  },
];

export const EarlyAccessPage = () => (
  <div className="bg-panel">
    <main>
      <section className="relative isolate min-h-dvh bg-radial-[at_15%_100%] bg-rail from-danger-fill/15 to-60%">
        <img
          src="/plovrin/plovrin-hero-v4.jpg"
          alt=""
          fetchPriority="high"
          className="absolute inset-0 -z-1 size-full object-cover opacity-4 blur-xs"
        />
        <div className="mx-auto max-w-6xl px-4 pb-12 sm:px-6">
          <div className="flex h-14 items-center justify-between text-base text-white">
            <Link to="/" className="tap flex items-center gap-2.5 rounded-md font-semibold">
              <PlovrinLogo priority alt="" />
              {BRAND_NAME}
            </Link>
            <Link to="/login" className="tap rounded-sm hover:underline">
              Sign in
            </Link>
          </div>
          <div className="mt-6 grid grid-cols-1 items-start gap-8 md:grid-cols-2 lg:grid-cols-[minmax(0,1fr)_28rem] lg:gap-24">
            <Pitch />
            <SignupCard />
          </div>
        </div>
      </section>
      <section className="mx-auto max-w-6xl px-4 py-16 sm:px-6 lg:py-24">
        <h2 className="max-w-2xl font-semibold text-2xl text-ink sm:text-3xl">
          Built for service businesses that still chase paperwork
        </h2>
        <p className="mt-4 max-w-2xl text-ink-2 text-lg">
          Plovrin connects the path from signed agreement to paid invoice — templates, e-signatures, invoicing,
          expenses, and approvals in one place your team can actually finish.
        </p>
        <HeroPicture className="mt-10 w-full" />
      </section>
    </main>
    <PlovrinFooter productLinksAbsolute />
  </div>
);

const Pitch = () => (
  <div className="text-rail-ink md:pt-20">
    <p className="font-medium text-base">Early access</p>
    <h1 className="mt-2 font-semibold text-3xl text-white sm:text-4xl">{BRAND_NAME}</h1>
    <p className="mt-4 max-w-md text-xl/8">
      {BRAND_TAGLINE} Join the list and we'll reach out when your workspace is ready.
    </p>
    <ul className="mt-10 grid gap-3 max-md:hidden">
      {EARLY_ACCESS_BENEFITS.map(({ title, detail }) => (
        <li key={title} className="flex gap-3 rounded-lg border border-rail-line bg-rail-hover p-4 text-base">
          <CheckIcon size={16} className="mt-0.5 shrink-0" />
          <p>
            <strong className="block font-semibold text-white">{title}</strong>
            {detail}
          </p>
        </li>
      ))}
    </ul>
  </div>
);

function SignupCard() {
  const address = useAddress();
  return (
    <div className="rounded-xl bg-panel shadow-dialog">
      <div className="border-line border-b px-6 py-5">
        <h2 className="font-semibold text-ink text-xl">Reserve your spot</h2>
        <p className="text-base text-ink-2">Tell us who you are. We'll confirm by email.</p>
      </div>
      {address ? (
        <EarlyAccessForm source={earlyAccessSource(address.searchParams.get('src'))} />
      ) : (
        <p className="box-content h-[min(70dvh,36rem)] px-6 pt-5 pb-21 text-ink-3 text-sm">Loading form…</p>
      )}
    </div>
  );
}
