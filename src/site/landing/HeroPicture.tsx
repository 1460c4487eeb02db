/** The product's main screenshot. tools/site-pictures.ts takes it, like all pictures in public/plovrin. */
export const HeroPicture = ({ isInView = false, className }: { isInView?: boolean; className: string }) => (
  <img
    src="/plovrin/plovrin-hero-v4.png"
    alt="Plovrin Money dashboard with contracts, invoices, and receipts"
    width={2048}
    height={1364}
    loading={isInView ? 'eager' : 'lazy'}
    fetchPriority={isInView ? 'high' : undefined}
    className={`rounded-lg bg-rail shadow-dialog sm:rounded-xl ${className}`}
  />
);
