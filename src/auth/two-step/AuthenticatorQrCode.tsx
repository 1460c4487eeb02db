import { useEffect, useState } from 'react';

/** The authenticator link as a QR code. Its border is white in both themes, or cameras can't detect the code. */
export function AuthenticatorQrCode({ link }: { link: string }) {
  const [image, setImage] = useState('');
  useEffect(() => {
    let current = true;
    import('uqr')
      .then(({ renderSVG }) => {
        if (current) setImage(`data:image/svg+xml,${encodeURIComponent(renderSVG(link, { border: 1 }))}`);
      })
      // Without the library, or with a link that fits into no code, the key can still be entered by hand.
      .catch(() => {});
    return () => {
      current = false;
    };
  }, [link]);
  return (
    <div className="w-fit rounded-lg border border-line bg-white p-3">
      {image ? (
        <img src={image} width={200} height={200} alt="QR code to add Plovrin to your authenticator app" />
      ) : (
        <div className="size-50 bg-press" />
      )}
    </div>
  );
}
