/**
 * Keeps the page working while the browser translates it.
 *
 * - What the browser does: Chrome takes each text out of the page and puts a `font` element with the translation in its
 *   place. Edge leaves some texts where they are, and puts a `font` around them. Both go on with texts that come later.
 * - What React expects: the text that it made is still a child of the same element. When it removes that text, or inserts
 *   something before it, the browser throws an error, and the whole screen is lost. When it changes that text, nobody
 *   sees the change: an old amount stays on the screen.
 * - What this file does: it notes which `font` stands for which text. What React does to the text then happens to that
 *   `font`, and a text that React has changed comes back into the page, where the browser translates it anew.
 */

/** The `font` that has taken a text's place. It is forgotten together with the text. */
const fonts = new WeakMap<Node, HTMLElement>();

/** Only a text that was taken out has no parent. */
const fontInPlaceOf = (node: Node) => (node.parentNode ? undefined : fonts.get(node));

/**
 * Whether a node belongs to the translation. A message that somebody edits has `font` elements of its own, of which some
 * are out of the page until "Undo" or "Redo" brings them back.
 */
const isTranslation = (node?: Node | null): node is HTMLElement =>
  node instanceof HTMLElement && node.nodeName === 'FONT' && node.isConnected && !node.closest('[translate="no"]');

/** Takes a `font` out of the page. A link from the same sentence, which the browser may have moved into it, stays. */
function replaceFont(font: HTMLElement, ...texts: Node[]) {
  font.replaceWith(...texts, ...font.querySelectorAll('font > :not(font)'));
}

/** Lets React remove a node, and insert before it, wherever the translation has put it. */
function adaptNodeMethods() {
  const { removeChild, insertBefore } = Node.prototype;

  Node.prototype.removeChild = <Child extends Node>(child: Child) => {
    const font = fontInPlaceOf(child);
    if (font) replaceFont(font);
    else if (child.parentNode) removeChild.call(child.parentNode, child);
    return child;
  };

  Node.prototype.insertBefore = function <Child extends Node>(this: Node, child: Child, next: Node | null) {
    let place = next && (fontInPlaceOf(next) ?? next);
    while (place && place.parentNode !== this) place = place.parentNode;
    insertBefore.call(this, child, place);
    return child;
  };
}

/** Must run before React draws the page. Until the browser translates something, it only watches. */
export function followTranslation() {
  let isTranslated = false;

  const changedTexts = new MutationObserver((changes) => {
    for (const { target } of changes) {
      const font = fontInPlaceOf(target);
      if (font) replaceFont(font, target);
    }
  });

  const page = new MutationObserver((changes) => {
    for (const { addedNodes, removedNodes, previousSibling } of changes) {
      const [added] = addedNodes;
      const [removed] = removedNodes;
      if (!isTranslated && isTranslation(added)) {
        adaptNodeMethods();
        isTranslated = true;
      }
      // The browser puts the `font` before the text and then removes the text, or does both at once.
      const font = added ?? previousSibling;
      if (removed instanceof Text && !removed.parentNode && isTranslation(font)) {
        fonts.set(removed, font);
        changedTexts.observe(removed, { characterData: true });
      }
      // React has moved a text that was taken out, so its `font` still stands in the old place.
      const oldFont = added && fonts.get(added);
      if (oldFont) replaceFont(oldFont);
    }
  });
  page.observe(document, { childList: true, subtree: true });
}
