// Runs in the browser in place of the scripts of outside services: the office editor and Google's Drive picker.
{
  function frame(body, style, use) {
    const it = Object.assign(document.createElement('iframe'), {
      title: 'Stand-in',
      style,
      srcdoc: `<h1>Stand-in</h1>${body}`,
    });
    it.onload = () => use(it.contentDocument.body.lastChild);
    return it;
  }
  window.DocsAPI = {
    DocEditor: function (id, { document: { text }, editorConfig: { mode, callbackUrl }, events }) {
      const it = frame('<textarea title=Text rows=24 cols=80>', 'width:100%;height:100%', (area) => {
        const oninput = () => fetch(callbackUrl, { method: 'PUT', body: area.value });
        Object.assign(area, { value: text, readOnly: mode === 'view', oninput });
        events.onDocumentReady();
      });
      const place = document.getElementById(id);
      place.replaceWith(it);
      this.destroyEditor = () => it.replaceWith(place);
    },
  };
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
