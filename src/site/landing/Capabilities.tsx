import { CheckIcon } from '../../kit/icons';
import { LandingSection } from './LandingSection';

const CAPABILITIES = [
  {
    title: 'Documents',
    promise: 'Start faster',
    points: ['E-signatures', 'Reusable templates'],
    picture: '/plovrin/plovrin-cap-documents.jpg',
    alt: 'Documents list with e-signature status in Plovrin',
  },
  {
    title: 'Invoices',
    promise: 'Get paid sooner',
    points: ['Direct payment links', 'Automatic follow-ups'],
    picture: '/plovrin/plovrin-cap-invoices.jpg',
    alt: 'Invoices list in Plovrin',
  },
  {
    title: 'Expenses',
    promise: 'Stay in control',
    points: ['Receipt capture', 'Approval workflows'],
    picture: '/plovrin/plovrin-cap-bills.jpg',
    alt: 'Expenses and receipts in Plovrin',
  },
];

export const Capabilities = () => (
  <LandingSection
    id="how-it-works"
    label="Automation"
    title="Each step starts the next one."
    lead="A contract sets up its billing plan, an open invoice gets its reminders, and a receipt finds its approver. You check and decide."
    isTinted
  >
    <div className="grid grid-cols-1 gap-5 sm:grid-cols-3">
      {CAPABILITIES.map(({ title, promise, points, picture, alt }) => (
        <div key={title} className="overflow-hidden rounded-lg border border-line bg-panel shadow-card">
          <img
            src={picture}
            alt={alt}
            loading="lazy"
            className="aspect-4/3 w-full border-line border-b object-cover object-top"
          />
          <div className="p-5">
            <h3 className="font-semibold text-ink text-xl">{title}</h3>
            <p className="text-base text-ink-3">{promise}</p>
            <ul className="mt-4 grid gap-1.5 text-base text-ink-2">
              {points.map((point) => (
                <li key={point} className="flex items-center gap-2">
                  <CheckIcon size={14} className="shrink-0 text-success" />
                  {point}
                </li>
              ))}
            </ul>
          </div>
        </div>
      ))}
    </div>
  </LandingSection>
);
