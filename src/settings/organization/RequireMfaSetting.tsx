/*
 * Shows the organization's two-step requirement as a single checkbox and saves a change to it. The
 * stored value comes from a load; a click is sent to the server, and the answer is put back into
 * that loaded value, so the box ends on what was stored and not on what was clicked. People who
 * may not change it still see its state.
 */
import { Checkbox, FormError } from '../../kit/fields/Field';
import { Surface } from '../../kit/Surface';
import { FailedState } from '../../kit/states';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { getRequireMfa, saveRequireMfa } from './require-mfa-api';

export function RequireMfaSetting({ canChange, getToken }: { canChange: boolean; getToken: TokenGetter }) {
  const stored = useLoad(() => getRequireMfa(getToken), [getToken]);
  // `wanted` is the choice being saved. Since it is read with `??`, a pending `false` wins over a
  // stored `true`, so switching the requirement off shows at once.
  const { busy, busyWith: wanted, error, save } = useSaving<boolean>();
  const area = useKeptFocus<HTMLDivElement>(busy);
  if (stored.error) {
    return (
      <div className="mt-4">
        <FailedState title="The two-step requirement could not be loaded" why={stored.error} onRetry={stored.reload} />
      </div>
    );
  }
  // Compares with undefined because `false` is a loaded answer too, and must still show the box.
  if (stored.value === undefined) return null;
  return (
    <Surface className="mt-4 p-4">
      <div ref={area} className="space-y-1 outline-none">
        <Checkbox
          label={<span className="font-medium">Require two-step verification for everyone</span>}
          checked={wanted ?? stored.value}
          disabled={!canChange || busy}
          onChange={(required) => save(async () => stored.put(await saveRequireMfa(required, getToken)), required)}
        />
        <p className="max-w-2xl pl-6.5 text-ink-2 text-sm">
          Members without it get 14 days to set up an authenticator app, then must before using Plovrin. People who can
          approve, pay or manage need it either way.
        </p>
        <FormError>{error}</FormError>
      </div>
    </Surface>
  );
}
