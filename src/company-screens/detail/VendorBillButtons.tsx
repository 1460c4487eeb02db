/*
 * Offers up to two buttons that start a bill for a company, with a compliance question in between
 * for contractors. A press goes through `save`, which runs `gated`; that asks if it has to, and
 * then calls the action with the company's id.
 */
import { useAuth } from '../../auth/AuthProvider';
import { confirmVendorCompliance } from '../../companies/vendor-compliance';
import { SecondaryButton } from '../../kit/Button';
import { useSaving } from '../../kit/use-saving';
import type { PlatformCompany } from '../../state/company';
import { isLiveId, liveNumber } from '../../state/ids';
import type { CompanyActions } from '../company-actions';

/** "Log bill" and "Request bill". For a contractor, both first ask about missing documents. */
export function VendorBillButtons({ company, actions }: { company: PlatformCompany; actions: CompanyActions }) {
  const { getToken } = useAuth();
  const { busyWith, save } = useSaving();
  const { id } = company;
  // Gives nothing if the caller passed no action. With both actions missing, the wrapper has no
  // children and `empty:hidden` removes it. The label also serves as the key in `busyWith`, so the
  // two labels must differ.
  const button = (label: string, start?: (vendorId: string) => void) => {
    const gated = async () => {
      // The question needs a contractor, a way to get a token and a live id. If one of them is
      // lacking, the action starts at once.
      const isChecked = company.isContractor && getToken && isLiveId(id);
      if (!isChecked || (await confirmVendorCompliance(liveNumber(id), getToken, label))) start?.(id);
    };
    return (
      start && (
        // The button stays enabled, so that the dialog can hand the focus back to it.
        <SecondaryButton
          size="sm"
          className="max-md:tap"
          aria-busy={busyWith === label || undefined}
          onClick={() => save(gated, label)}
        >
          {label}
        </SecondaryButton>
      )
    );
  };
  return (
    <div className="@md:absolute top-2 right-4 flex justify-end gap-2 @max-md:px-4 @max-md:pt-3 empty:hidden">
      {button('Log bill', actions.onSendOwnBill)}
      {button('Request bill', actions.onRequestBill)}
    </div>
  );
}
