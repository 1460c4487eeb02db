export { Browser } from '@capacitor/browser';
