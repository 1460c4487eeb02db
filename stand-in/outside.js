// Runs in the browser in place of the scripts of outside services: the office editor, Google's Drive picker and the robot check.
{
  /** A frame that shows `body`. `use` gets the body's last element once it has loaded. */
  const frame = (body, style, use) => {
    const srcdoc = `<body style="font: 14px sans-serif; background: white"><h1>Stand-in</h1>${body}`;
    const made = Object.assign(document.createElement('iframe'), { title: 'Stand-in', style, srcdoc });
    made.onload = () => use(made.contentDocument.body.lastChild);
    return made;
  };

  /** The office editor. Like the real one, it replaces the element that it is given. */
  class DocEditor {
    constructor(id, { document: { text }, editorConfig: { mode, callbackUrl }, events }) {
      const field = '<textarea title="Text" style="box-sizing: border-box; width: 100%; height: 75vh; padding: 1em">';
      const editor = frame(field, 'width: 100%; height: 100%', (area) => {
        // Each report waits for the one before it, so that an older text never overtakes a newer one.
        let reported = Promise.resolve();
        const report = () => fetch(callbackUrl, { method: 'PUT', body: area.value });
        const oninput = () => {
          reported = reported.then(report, report);
        };
        Object.assign(area, { value: text, readOnly: mode === 'view', oninput });
        events.onDocumentReady();
      });
      const place = document.getElementById(id);
      place.replaceWith(editor);
      this.destroyEditor = () => editor.replaceWith(place);
    }
  }
  window.DocsAPI = { DocEditor };

  window.grecaptcha = { ready: (then) => then(), execute: async (_siteKey, { action }) => `human:${action}` };

  function Chain() {
    let tell;
    const own = {
      setCallback(given) {
        tell = given;
        return this;
      },
      setVisible() {
        const it = frame(
          '<p><button value=picked>Offer.pdf</button><button value=cancel>Cancel</button>',
          'position:fixed;inset:30% 10%;z-index:1001;background:#fff',
          (row) => {
            for (const button of row.children)
              button.onclick = () => {
                tell({ action: button.value, docs: [{ id: '1', name: 'Offer.pdf', mimeType: 'application/pdf' }] });
                it.remove();
              };
          },
        );
        document.body.append(it);
      },
    };
    return new Proxy(own, { get: (_, name, self) => own[name] ?? (() => self) });
  }
  window.google = { picker: { PickerBuilder: Chain, DocsView: Chain } };
}
