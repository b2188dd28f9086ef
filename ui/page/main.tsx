import { start } from '../core/app/start';

start();
