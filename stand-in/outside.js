// Runs in the browser in place of the scripts of outside services: the office editor, Google's Drive picker and the robot check.
{
  const FRAME_STYLE = `
    body { display: flex; flex-direction: column; box-sizing: border-box; height: 100vh; margin: 0; padding: 8px 16px 16px;
      background: #f2f1ee; color: #1d2027; font: 14px/1.6 system-ui, sans-serif }
    h1 { margin: 0 0 8px; color: #5c606a; font-size: 12px; font-weight: 500; text-align: center }
    textarea { flex: 1; box-sizing: border-box; width: 100%; max-width: 816px; margin: 0 auto; padding: min(7%, 64px);
      border: 1px solid #dcdad5; color: inherit; font: inherit; font-size: 16px; resize: none }
    p { display: grid; gap: 8px; margin: 0 }
    button { padding: 8px; border: 1px solid #dcdad5; border-radius: 6px; background: #fff; font: inherit; cursor: pointer }`;

  /** A frame that shows `body`. `use` gets the body's last element once it has loaded. */
  const frame = (body, style, use) => {
    const srcdoc = `<style>${FRAME_STYLE}</style><h1>Stand-in</h1>${body}`;
    const made = Object.assign(document.createElement('iframe'), { title: 'Stand-in', style, srcdoc });
    made.onload = () => use(made.contentDocument.body.lastChild);
    return made;
  };

  /** How long the office editor keeps what was typed before it sends that, in milliseconds. */
  const SENDING_DELAY = 2000;

  /** The office editor. Like the real one, it replaces the element that it is given, and only shows text when embedded. */
  class DocEditor {
    constructor(id, { type, document: { text }, editorConfig: { mode, callbackUrl }, events }) {
      let sending;
      const editor = frame('<textarea title="Text">', 'width: 100%; height: 100%', (area) => {
        async function send() {
          sending = undefined;
          await fetch(callbackUrl, { method: 'PUT', body: area.value });
          if (!sending) events.onDocumentStateChange?.({ data: false });
        }
        const oninput = () => {
          events.onDocumentStateChange?.({ data: true });
          sending ??= setTimeout(send, SENDING_DELAY);
        };
        Object.assign(area, { value: text, readOnly: mode === 'view' || type === 'embedded', oninput });
        events.onDocumentReady();
      });
      const place = document.getElementById(id);
      place.replaceWith(editor);
      this.destroyEditor = () => {
        clearTimeout(sending);
        editor.replaceWith(place);
      };
    }
  }
  window.DocsAPI = { DocEditor };

  window.grecaptcha = { ready: (then) => then(), execute: async (_siteKey, { action }) => `human:${action}` };

  function Chain() {
    let tell;
    let shown;
    const own = {
      setCallback(given) {
        tell = given;
        return this;
      },
      setVisible(isVisible) {
        shown?.remove();
        if (!isVisible) return;
        shown = frame(
          '<p><button value=picked>Offer.pdf</button><button value=cancel>Cancel</button><button value=error>Fail</button>',
          'position:fixed;inset:0;margin:auto;z-index:1001;border-radius:12px;box-shadow:0 0 0 100vmax #0006',
          (row) => {
            for (const button of row.children)
              button.onclick = () => {
                tell({ action: button.value, docs: [{ id: '1', name: 'Offer.pdf', mimeType: 'application/pdf' }] });
                // Nobody promises that a failed picker closes by itself.
                if (button.value !== 'error') shown.remove();
              };
          },
        );
        document.body.append(shown);
      },
    };
    return new Proxy(own, { get: (_, name, self) => own[name] ?? (() => self) });
  }
  window.google = { picker: { PickerBuilder: Chain, DocsView: Chain } };
}
