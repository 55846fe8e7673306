import '@/renderer/workers/earlyWorker';
import '@/renderer/ui/global.css';
import { startApp } from '@/renderer/core/root/startApp';

startApp(document.getElementById('root')!);
