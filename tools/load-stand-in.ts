// Run by npm run check: loads the stand-in as npm start does, without a bundler.
import('../stand-in/listen.ts').catch((error) => {
  console.error(error);
  console.error(
    "\nThe stand-in can't start. Node runs it without a bundler: what it imports, also from src, must end in .ts.",
  );
  process.exitCode = 1;
});
