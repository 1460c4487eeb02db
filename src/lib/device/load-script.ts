/** How long an outside script may take, in milliseconds. */
export const SCRIPT_PATIENCE = 20_000;

type OutsideScript = {
  address: string;
  /** Whether what the script brings is on the page. */
  isHere: () => boolean;
  /** The text of the error when it does not come. */
  failure: string;
};

const loads = new Map<string, Promise<void>>();

function addScript({ address, isHere, failure }: OutsideScript) {
  const script = Object.assign(document.createElement('script'), { src: address, async: true });
  let timer: ReturnType<typeof setTimeout> | undefined;
  return new Promise<void>((resolve, reject) => {
    const fail = () => reject(new Error(failure));
    timer = setTimeout(fail, SCRIPT_PATIENCE);
    // A network's own sign-in page may come in place of the script, and counts as loaded too.
    script.onload = () => (isHere() ? resolve() : fail());
    script.onerror = fail;
    document.head.append(script);
  })
    .catch((reason) => {
      script.remove();
      loads.delete(address);
      throw reason;
    })
    .finally(() => clearTimeout(timer));
}

/** Loads an outside script once for each address. After a failure, the next call loads it anew. */
export function loadScript(script: OutsideScript): Promise<void> {
  const load = loads.get(script.address) ?? addScript(script);
  loads.set(script.address, load);
  return load;
}
