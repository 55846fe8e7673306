/*
 * Evaluates the early worker's module first, then starts the app.
 */
import '@/renderer/workers/earlyWorker';
import '@/renderer/ui/global.css';
import { startApp } from '@/renderer/app/startApp';

startApp(document.getElementById('root')!);
