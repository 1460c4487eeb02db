/** The page to which a customer returns from paying an invoice by card. */
export const PaymentReturn = ({ children }: { children: string }) => (
  <main className="flex min-h-dvh items-center justify-center bg-white p-6">
    <h1 className="text-balance text-center font-medium text-ink text-lg">{children}</h1>
  </main>
);
