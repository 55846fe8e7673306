import { useRef, useState } from 'react';
import { MemoryRouter } from 'react-router';
import type { PlanDocument, UserDocument } from '@/renderer/data';
